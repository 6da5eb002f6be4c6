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

/** What the server says about an identity. */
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

/** Takes the person out of fresh token claims; what else is known of them stays. */
export function readUserFromClaims(session: Session, claims: TokenClaims | null | undefined): void {
  const identity = identityOfClaims(claims)
  if (!identity) return
  const { user, authorizationScopeId } = session
  const isKnown = user.value?.identityId === identity.identityId && authorizationScopeId.value
  const known = isKnown ? user.value : readProfileHint(identity.identityId)
  const next = { ...NOTHING_KNOWN, ...known, ...identity, ...readNewNames(identity) }
  if (JSON.stringify(next) !== JSON.stringify(user.value)) session.setUser(next)
}

/** Takes over who the server says that the identity is; refused for anybody but the signed-in one. */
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

/** The service knows a new name at once, the tokens learn it later. */
export function updateUserName(session: Session, firstName: string, lastName: string): void {
  const user = session.user.value
  if (!user || (user.firstName === firstName && user.lastName === lastName)) return
  const token = identityOfClaims(readClaims(session.accessToken.value))
  if (token?.identityId === user.identityId) writeNewNames(token, { firstName, lastName })
  session.setUser({ ...user, firstName, lastName })
}

/** Opens what the device holds for a person whom it knows, before the server has said who that is. */
export function trustDevice({ authorizationScopeId, confirmation }: Session): void {
  if (authorizationScopeId.value && confirmation.value === 'never') confirmation.value = 'earlier'
}

/** The server no longer accepts who the person was in the business, so it has to be asked anew. */
export function forgetBinding(session: Session): void {
  const user = session.user.value
  if (!user || session.authMode.value === 'offline') return
  clearProfileHints(user.identityId)
  session.setUser({ ...user, ...NOTHING_KNOWN })
}
