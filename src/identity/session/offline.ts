/*
 * Moves the session into offline mode on the strength of what the device has stored: the tokens
 * give the identity, the profile hint the rest. Before touching the session it compares the stored
 * owner and scope with the person shown, and expires the session on a mismatch. That comparison
 * has to come first, since the later steps overwrite the user it relies on.
 */
import { clearReachable } from '@/core/connectivity'
import { buildAuthorizationScopeId } from '@/domain/authorizationScope'

import { readClaims } from '../jwt'
import { readProfileHint } from '../profileHint'
import { readStoredWebTokens } from '../webTokenStorage'
import { expireSession } from './ending'
import { areUsedUp } from './lostRefresh'
import { readUserFromClaims } from './profile'
import type { RecoveryReason, RecoveryTrigger } from './recoveryReport'
import type { Session } from './state'
import { isUsable } from './tokens'

/** Another tab has signed in another person, or learnt that the client has a new trainer. */
function isTakenOver(session: Session, ownerIdentityId: string): boolean {
  const identityId = session.identityId()
  const scopeId = session.authorizationScopeId.value
  // With nobody signed in, as at a page start, there is no one to replace.
  if (!identityId) return false
  if (ownerIdentityId !== identityId) return true
  const hint = readProfileHint(identityId)
  const knownScopeId = hint && buildAuthorizationScopeId({ identityId, ...hint })
  // A scope missing on either side proves nothing: two known, different scopes are needed.
  return Boolean(scopeId && knownScopeId && scopeId !== knownScopeId)
}

/** Continues with stored tokens and profile. False when they are missing or unusable. */
export function enterOfflineSession(
  session: Session,
  reason: RecoveryReason,
  trigger: RecoveryTrigger = 'bootstrap',
): boolean {
  const stored = readStoredWebTokens()
  if (!isUsable(stored)) return false
  if (isTakenOver(session, stored.ownerIdentityId)) {
    expireSession(session, trigger)
    return false
  }
  clearTimeout(session.refreshTimer)
  session.claim = stored
  session.report.start(reason, trigger)
  session.offlineAccessToken.value = stored.token
  session.authMode.value = 'offline'
  session.adapter.value = null
  readUserFromClaims(session, readClaims(stored.token))
  // Read after the claims, because setting the user may bring in a scope from the profile hint.
  session.confirmation.value = session.authorizationScopeId.value ? 'earlier' : 'never'
  session.isSessionExpired.value = false
  session.isCutOff.value = true
  // Used-up tokens still open the session offline, but this flag keeps recovery from trying them
  // again.
  session.needsSignIn.value = areUsedUp(stored.generation)
  clearReachable()
  return true
}
