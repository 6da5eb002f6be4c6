export type UserType = 'Trainer' | 'Client'

/** What the server confirmed about an identity: who it is in the business. */
export interface AuthorizationBinding {
  identityId: string | null
  userType: UserType | null
  businessUserId: string | null
  tenantId: string | null
  clientId: string | null
}

/**
 * Data on the device are kept under this id of the signed-in person. Contradictory bindings get null: a
 * trainer is their own tenant, a client has a client id.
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
