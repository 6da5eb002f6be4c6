import { clearProfileHints } from '../profileHint'
import { readStoredWebTokens, type StoredWebTokens } from '../webTokenStorage'
import type { RecoveryTrigger } from './recoveryReport'
import type { Session } from './state'
import { clearStoredTokens, isOverElsewhere } from './tokens'

/** Removes the person, which also cancels all work for them. */
export function dropSession(session: Session): void {
  session.setUser(null)
  clearTimeout(session.refreshTimer)
  clearTimeout(session.recoveryTimer)
  session.recoveryTimer = undefined
  session.report.close()
  session.adapter.value = null
  session.offlineAccessToken.value = null
  session.authMode.value = 'online'
  session.isCutOff.value = false
  session.needsSignIn.value = false
  session.hasSignInFailed.value = false
}

/**
 * Call this when the identity server or another tab has ended the session. A notice then covers the page.
 */
export function expireSession(session: Session, trigger?: RecoveryTrigger): void {
  if (session.isSessionExpired.value || session.isSigningOut.value) return
  const identityId = session.identityId()
  if (trigger) session.report.sessionInvalid(trigger) // without a trigger, another tab has signed out
  // If another tab has stored new tokens, the profile hints belong to its session, and stay.
  if (clearStoredTokens(session)) clearProfileHints(identityId)
  session.isSessionExpired.value = true
  dropSession(session)
}

/** Ends this tab's session after a sign-out in another tab. */
export function followOtherTabs(
  session: Session,
  stored: StoredWebTokens | null = readStoredWebTokens(),
): void {
  const isSignedIn = session.user.value !== null && !session.isSigningOut.value
  if (isSignedIn && isOverElsewhere(session, stored)) expireSession(session)
}
