export type UserType = 'Trainer' | 'Client'

/** Who the signed-in person is for the service: a trainer, or the client of a trainer (`tenantId`). */
export interface AuthorizationBinding {
  identityId: string | null
  userType: UserType | null
  businessUserId: string | null
  tenantId: string | null
  clientId: string | null
}

/**
 * The id under which the person's data are kept on the device. Null for incomplete or contradictory
 * bindings: a trainer is their own tenant, a client has a client id.
 */
export function buildAuthorizationScopeId(binding: AuthorizationBinding): string | null {
  const { userType } = binding
  const identityId = binding.identityId?.trim()
  const businessUserId = binding.businessUserId?.trim()
  const tenantId = binding.tenantId?.trim()
  const clientId = binding.clientId?.trim()
  if (!identityId || !businessUserId || !tenantId) return null
  const isTrainer = userType === 'Trainer' && !clientId && businessUserId === tenantId
  const isClient = userType === 'Client' && Boolean(clientId)
  if (!isTrainer && !isClient) return null
  return ['authz-v2', identityId, userType, businessUserId, tenantId, clientId || 'none']
    .map(encodeURIComponent)
    .join(':')
}
