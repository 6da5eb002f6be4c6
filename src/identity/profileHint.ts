import { parseRecord } from '@/core/isRecord'
import { deviceValues } from '@/core/webStorage'
import { buildAuthorizationScopeId, type UserType } from '@/domain/authorizationScope'

const PREFIX = 'palvano.auth.profile-hint:'
const VERSION = 3

/** Who an identity is in the business. */
export interface UserBinding {
  userType: UserType | null
  businessUserId: string | null
  tenantId: string | null
  trainerId: string | null
  clientId: string | null
}

const keyOf = (identityId: string): string => PREFIX + encodeURIComponent(identityId)

const textOf = (value: unknown): string | null => (typeof value === 'string' ? value : null)

/** The last binding of an identity that the server confirmed: it opens the device's own data. */
export function readProfileHint(identityId: string): UserBinding | null {
  const record = parseRecord(deviceValues.read(keyOf(identityId)))
  const userType = (['Trainer', 'Client'] as const).find((type) => type === record?.userType)
  if (!userType || record?.version !== VERSION) return null
  const businessUserId = textOf(record.businessUserId)
  const binding = {
    userType,
    businessUserId,
    tenantId: textOf(record.tenantId),
    trainerId: userType === 'Trainer' ? businessUserId : null,
    clientId: textOf(record.clientId),
  }
  const scopeId = buildAuthorizationScopeId({ identityId, ...binding })
  return scopeId && scopeId === record.authorizationScopeId ? binding : null
}

export function writeProfileHint(identityId: string, binding: UserBinding): void {
  const { userType, businessUserId, tenantId, trainerId, clientId } = binding
  const authorizationScopeId = buildAuthorizationScopeId({ identityId, ...binding })
  const hint = { userType, businessUserId, tenantId, trainerId, clientId, authorizationScopeId }
  deviceValues.write(keyOf(identityId), JSON.stringify({ version: VERSION, ...hint }))
}

/** Without an identity every hint goes. */
export function clearProfileHints(identityId: string | null): void {
  const keys = identityId
    ? [keyOf(identityId)]
    : deviceValues.listKeys().filter((key) => key.startsWith(PREFIX))
  keys.forEach(deviceValues.remove)
}
