import { clearProfileHints } from '../profileHint'
import { readStoredWebTokens, type StoredWebTokens } from '../webTokenStorage'
import type { RecoveryTrigger } from './recoveryReport'
import type { Session } from './state'
import { clearStoredTokens, isOverElsewhere } from './tokens'

/** From here on nobody is signed in, and nothing works for them any more. */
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

/** Ends a session that the identity server or another tab has ended: a notice covers the page. */
export function expireSession(session: Session, trigger?: RecoveryTrigger): void {
  if (session.isSessionExpired.value || session.isSigningOut.value) return
  const identityId = session.identityId()
  if (trigger) session.report.sessionInvalid(trigger) // a sign-out is nothing to report
  // Where another tab has stored tokens since, the rest is that tab's too.
  if (clearStoredTokens(session)) clearProfileHints(identityId)
  session.isSessionExpired.value = true
  dropSession(session)
}

/** A sign-out holds for all tabs: from then on none shows anything of that person. */
export function followOtherTabs(
  session: Session,
  stored: StoredWebTokens | null = readStoredWebTokens(),
): void {
  const isSignedIn = session.user.value !== null && !session.isSigningOut.value
  if (isSignedIn && isOverElsewhere(session, stored)) expireSession(session)
}
