import { parseRecord } from '@/core/isRecord'
import { deviceValues } from '@/core/webStorage'
import { buildAuthorizationScopeId, type UserType } from '@/domain/authorizationScope'

import type { TokenIdentity } from './jwt'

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

type Names = Pick<TokenIdentity, 'firstName' | 'lastName'>

const newNamesKeyOf = (identityId: string): string => `${keyOf(identityId)}:names`

const toText = ({ firstName, lastName }: Names): string => JSON.stringify([firstName, lastName])

/** Tokens that were issued before a new name go on telling the old one. */
export function writeNewNames(token: TokenIdentity, { firstName, lastName }: Names): void {
  const record = { outdated: toText(token), firstName, lastName }
  deviceValues.write(newNamesKeyOf(token.identityId), JSON.stringify(record))
}

/** What takes the place of the names in a token, as long as it tells the old ones. */
export function readNewNames(token: TokenIdentity): Partial<Names> {
  const record = parseRecord(deviceValues.read(newNamesKeyOf(token.identityId)))
  if (record?.outdated !== toText(token)) return {}
  return { firstName: textOf(record.firstName) ?? '', lastName: textOf(record.lastName) ?? '' }
}

/** Without an identity every hint goes. */
export function clearProfileHints(identityId: string | null): void {
  const keys = identityId
    ? [keyOf(identityId), newNamesKeyOf(identityId)]
    : deviceValues.listKeys().filter((key) => key.startsWith(PREFIX))
  keys.forEach(deviceValues.remove)
}
