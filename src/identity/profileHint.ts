import { buildAuthorizationScopeId, type UserType } from '@/domain/authorizationScope'

export const PROFILE_HINT_KEY_PREFIX = 'palvano.auth.profile-hint:'
const LEGACY_KEY = 'palvano.auth.profile-hint'
const VERSION = 3

/** Who an identity is in the business, as its user carries it. */
export interface UserBinding {
  userType: UserType
  businessUserId: string
  tenantId: string
  trainerId: string | null
  clientId: string | null
}

/** The last binding of an identity that the server confirmed: it opens the device's own data. */
export interface ProfileHint extends UserBinding {
  version: typeof VERSION
  authorizationScopeId: string
}

const keyOf = (identityId: string): string =>
  PROFILE_HINT_KEY_PREFIX + encodeURIComponent(identityId)

/** A trainer's id is the business id, a client has a client id and no trainer id. */
export function isConsistentBinding(binding: {
  userType: UserType | null
  businessUserId: string | null
  trainerId: string | null
  clientId: string | null
}): boolean {
  const { userType, businessUserId, trainerId, clientId } = binding
  return userType === 'Trainer'
    ? trainerId === businessUserId && clientId === null
    : userType === 'Client' && trainerId === null && clientId !== null
}

function validate(identityId: string, record: Partial<ProfileHint>): ProfileHint | null {
  const { version, userType, businessUserId, tenantId, authorizationScopeId } = record
  if (version !== VERSION || !userType || !businessUserId || !tenantId) return null
  const trainerId = record.trainerId ?? null
  const clientId = record.clientId ?? null
  const binding = { userType, businessUserId, tenantId, trainerId, clientId }
  const scopeId = buildAuthorizationScopeId({ identityId, ...binding })
  if (!scopeId || scopeId !== authorizationScopeId || !isConsistentBinding(binding)) return null
  return { version, ...binding, authorizationScopeId: scopeId }
}

export function readProfileHint(identityId: string | null | undefined): ProfileHint | null {
  if (!identityId) return null
  try {
    const stored = localStorage.getItem(keyOf(identityId))
    return stored ? validate(identityId, JSON.parse(stored) as Partial<ProfileHint>) : null
  } catch {
    return null
  }
}

export function writeProfileHint(identityId: string, binding: UserBinding): void {
  const { userType, businessUserId, tenantId, trainerId, clientId } = binding
  const hint = validate(identityId, {
    version: VERSION,
    userType,
    businessUserId,
    tenantId,
    trainerId,
    clientId,
    authorizationScopeId: buildAuthorizationScopeId({ identityId, ...binding }) ?? '',
  })
  try {
    if (hint) localStorage.setItem(keyOf(identityId), JSON.stringify(hint))
    else localStorage.removeItem(keyOf(identityId))
  } catch {
    // Without the hint the next offline start opens no stored data, and nothing else is lost.
  }
}

/** Without an identity every hint goes. */
export function clearProfileHints(identityId?: string | null): void {
  try {
    localStorage.removeItem(LEGACY_KEY)
    const keys = identityId
      ? [keyOf(identityId)]
      : Object.keys(localStorage).filter((key) => key.startsWith(PROFILE_HINT_KEY_PREFIX))
    for (const key of keys) localStorage.removeItem(key)
  } catch {
    // A closed storage holds no hints.
  }
}
