import { buildAuthorizationScopeId } from '@/domain/authorizationScope'

import { identityOfClaims, readClaims, type TokenClaims } from '../jwt'
import {
  clearProfileHints,
  readNewNames,
  readProfileHint,
  writeNewNames,
  writeProfileHint,
  type UserBinding,
} from '../profileHint'
import type { AuthUser, Session } from './state'

/** The service's answer about an identity. */
export interface IdentityProfile extends UserBinding {
  permissions: string[]
}

const NOTHING_KNOWN: Omit<AuthUser, 'identityId' | 'email' | 'firstName' | 'lastName'> = {
  businessUserId: null,
  trainerId: null,
  clientId: null,
  userType: null,
  tenantId: null,
  permissions: [],
  avatarUrl: null,
}

/** Tokens only contain name and e-mail: the other fields stay, or come from the profile hint. */
export function readUserFromClaims(session: Session, claims: TokenClaims | null | undefined): void {
  const identity = identityOfClaims(claims)
  if (!identity) return
  const { user, authorizationScopeId } = session
  const isKnown = user.value?.identityId === identity.identityId && authorizationScopeId.value
  const known = isKnown ? user.value : readProfileHint(identity.identityId)
  const next = { ...NOTHING_KNOWN, ...known, ...identity, ...readNewNames(identity) }
  if (JSON.stringify(next) !== JSON.stringify(user.value)) session.setUser(next)
}

/** Stores the service's answer in the session. False when `identityId` isn't signed in online any more. */
export function applyAuthoritativeIdentityProfile(
  session: Session,
  identityId: string,
  profile: IdentityProfile,
): boolean {
  const { authMode, user, authorizationScopeId, confirmation, isCutOff } = session
  const isSignedIn = authMode.value === 'online' && user.value?.identityId === identityId
  const scopeId = buildAuthorizationScopeId({ identityId, ...profile })
  if (!isSignedIn || !user.value || !scopeId) return false
  const avatarUrl = scopeId === authorizationScopeId.value ? user.value.avatarUrl : null
  session.setUser({ ...user.value, ...profile, avatarUrl })
  confirmation.value = 'now'
  isCutOff.value = false
  writeProfileHint(identityId, profile)
  return true
}

/**
 * Changes the shown name at once. The existing token still contains the old one; later ones contain the new
 * one.
 */
export function updateUserName(session: Session, firstName: string, lastName: string): void {
  const user = session.user.value
  if (!user || (user.firstName === firstName && user.lastName === lastName)) return
  const token = identityOfClaims(readClaims(session.accessToken.value))
  if (token?.identityId === user.identityId) writeNewNames(token, { firstName, lastName })
  session.setUser({ ...user, firstName, lastName })
}

/** Gives access to the person's stored data before the service has confirmed who they are. */
export function trustDevice({ authorizationScopeId, confirmation }: Session): void {
  if (authorizationScopeId.value && confirmation.value === 'never') confirmation.value = 'earlier'
}

/**
 * Call this when the service has refused the known binding: the next route guard then asks for it again.
 */
export function forgetBinding(session: Session): void {
  const user = session.user.value
  if (!user || session.authMode.value === 'offline') return
  clearProfileHints(user.identityId)
  session.setUser({ ...user, ...NOTHING_KNOWN })
}
