export type UserType = 'Trainer' | 'Client'

/** What the server confirmed about an identity: who it is in the business. */
export interface AuthorizationBinding {
  identityId: string | null
  userType: UserType | null
  businessUserId: string | null
  tenantId: string | null
  clientId: string | null
}

/** Names the signed-in person in the business; binds all data kept for them. */
export type AuthorizationScopeId = string

/** "offline-cached": an offline session restored a binding that the server confirmed earlier. */
export type AuthorizationVerificationState = 'unverified' | 'online-verified' | 'offline-cached'

const trimToNull = (value: string | null | undefined): string | null => value?.trim() || null

const joinFields = (...fields: string[]): string => fields.map(encodeURIComponent).join(':')

export interface NormalizedBinding extends AuthorizationBinding {
  identityId: string
  userType: UserType
  businessUserId: string
  tenantId: string
}

export function normalizeAuthorizationBinding(
  binding: AuthorizationBinding,
): NormalizedBinding | null {
  const { userType } = binding
  const identityId = trimToNull(binding.identityId)
  const businessUserId = trimToNull(binding.businessUserId)
  const tenantId = trimToNull(binding.tenantId)
  const clientId = trimToNull(binding.clientId)
  if (!identityId || !businessUserId || !tenantId) return null
  const isTrainer = userType === 'Trainer' && !clientId && businessUserId === tenantId
  const isClient = userType === 'Client' && clientId !== null
  return isTrainer || isClient ? { identityId, userType, businessUserId, tenantId, clientId } : null
}

export function buildAuthorizationScopeId(
  binding: AuthorizationBinding,
): AuthorizationScopeId | null {
  const clean = normalizeAuthorizationBinding(binding)
  if (!clean) return null
  const { identityId, userType, businessUserId, tenantId, clientId } = clean
  return joinFields('authz-v2', identityId, userType, businessUserId, tenantId, clientId ?? 'none')
}

/** Names one step of the session: work started under another key is discarded. */
export function buildRequestOwnerKey(
  generation: number,
  verification: AuthorizationVerificationState,
  identityId: string | null,
  scopeId: AuthorizationScopeId | null,
): string {
  return joinFields(
    'auth-request-v1',
    String(generation),
    verification,
    identityId ?? 'anonymous',
    scopeId ?? 'unscoped',
  )
}
