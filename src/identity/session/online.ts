/*
 * Publishes an adapter's tokens as the online session and keeps them fresh: a timer starts a
 * refresh, which renews the tokens under the session lock and sets the next timer. A failed
 * refresh leads to offline mode or, if the session is over or nothing usable is stored, to expiry.
 * The session can change hands during the waits, so a refresh acts on its result only while its
 * own adapter is still the current one.
 */
import { markReachable } from '@/core/connectivity'

import { SessionEndedError } from '../errors'
import type { Adapter } from '../identityServer'
import { clearSignedOutMark } from '../signedOutMark'
import { withWebSessionLock } from '../webSessionLock'
import { expireSession } from './ending'
import { enterOfflineSession } from './offline'
import { readUserFromClaims } from './profile'
import type { RecoveryTrigger } from './recoveryReport'
import { secondsUntilExpiry, type Session } from './state'
import { renewTokens } from './tokens'

const REFRESH_LEAD = 60

export function scheduleRefresh(session: Session): void {
  clearTimeout(session.refreshTimer)
  const adapter = session.adapter.value
  const { exp, iat = 0 } = adapter?.tokenParsed ?? {}
  if (!adapter?.authenticated || exp === undefined) return
  // With a lifetime below `REFRESH_LEAD`, tokens would be refreshed in an endless loop.
  const lead = exp - iat > REFRESH_LEAD ? REFRESH_LEAD : (exp - iat) / 2
  // A fresh token of 300 seconds is renewed after about 240, one of 40 seconds after about 20. An
  // overdue token still waits 1 second.
  const delay = Math.max(1, secondsUntilExpiry(adapter) - lead)
  session.refreshTimer = setTimeout(() => void refreshToken(session), delay * 1000)
}

/** Starts an online session with the adapter's tokens. */
export function publishOnlineSession(
  session: Session,
  adapter: Adapter,
  trigger: RecoveryTrigger,
): void {
  session.adapter.value = adapter
  session.offlineAccessToken.value = null
  session.isSessionExpired.value = false
  session.needsSignIn.value = false
  readUserFromClaims(session, adapter.tokenParsed)
  session.authMode.value = 'online'
  scheduleRefresh(session)
  session.report.succeed(trigger)
  clearSignedOutMark()
  markReachable()
}

/** Resolves to false when the session has ended, but to true when it continues offline. */
export function refreshToken(session: Session): Promise<boolean> {
  // Callers that arrive during a refresh share its promise, so the tokens aren't renewed twice in
  // parallel.
  session.refreshing ??= refresh(session).finally(() => {
    session.refreshing = null
  })
  return session.refreshing
}

async function refresh(session: Session): Promise<boolean> {
  const adapter = session.adapter.value
  const isCurrent = (): boolean => session.adapter.value === adapter
  if (!adapter?.authenticated) return session.isAuthenticated.value
  try {
    await withWebSessionLock(async (guard) => {
      // Checked again here because the wait for the lock may have outlasted the session.
      if (isCurrent()) await renewTokens(session, adapter, guard)
    })
    if (!isCurrent()) return session.isAuthenticated.value
    session.signalTokenChange()
    readUserFromClaims(session, adapter.tokenParsed)
    scheduleRefresh(session)
  } catch (error) {
    if (!isCurrent()) return session.isAuthenticated.value
    const isOver = error instanceof SessionEndedError
    // A proven end must not reach the offline path. On a takeover, `enterOfflineSession` has
    // already expired the session, and the second `expireSession` returns at once.
    if (isOver || !enterOfflineSession(session, 'token_refresh_failed', 'token_expired')) {
      expireSession(session, 'token_expired')
      return false
    }
    console.warn('[auth] web refresh was inconclusive, entering offline mode:', error)
  }
  return true
}
