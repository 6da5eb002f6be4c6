import { parseRecord } from '@/core/isRecord'
import { deviceValues } from '@/core/webStorage'
import { buildAuthorizationScopeId, type UserType } from '@/domain/authorizationScope'

import type { TokenIdentity } from './jwt'

const PREFIX = 'palvano.auth.profile-hint:'
const VERSION = 3

/** The trainer or client to whom an identity belongs. */
export interface UserBinding {
  userType: UserType | null
  businessUserId: string | null
  tenantId: string | null
  trainerId: string | null
  clientId: string | null
}

const keyOf = (identityId: string): string => PREFIX + encodeURIComponent(identityId)

const textOf = (value: unknown): string | null => (typeof value === 'string' ? value : null)

/**
 * The binding that the service confirmed last. It gives access to stored data while the service is
 * unreachable.
 */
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

/** Existing tokens still contain the old name, so the new one is kept beside them. */
export function writeNewNames(token: TokenIdentity, { firstName, lastName }: Names): void {
  const record = { outdated: toText(token), firstName, lastName }
  deviceValues.write(newNamesKeyOf(token.identityId), JSON.stringify(record))
}

/** The new names, unless the token contains them already. */
export function readNewNames(token: TokenIdentity): Partial<Names> {
  const record = parseRecord(deviceValues.read(newNamesKeyOf(token.identityId)))
  if (record?.outdated !== toText(token)) return {}
  return { firstName: textOf(record.firstName) ?? '', lastName: textOf(record.lastName) ?? '' }
}

/** Null clears the hints of all identities. */
export function clearProfileHints(identityId: string | null): void {
  const keys = identityId
    ? [keyOf(identityId), newNamesKeyOf(identityId)]
    : deviceValues.listKeys().filter((key) => key.startsWith(PREFIX))
  keys.forEach(deviceValues.remove)
}
