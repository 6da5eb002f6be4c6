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
}

/** For sessions ended by the identity server or another tab: a notice covers the page. */
export function expireSession(session: Session, trigger?: RecoveryTrigger): void {
  if (session.isSessionExpired.value || session.isSigningOut.value) return
  const identityId = session.identityId()
  if (trigger) session.report.sessionInvalid(trigger) // none: signed out in another tab
  // If another tab has stored new tokens, the profile hints belong to its session.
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
