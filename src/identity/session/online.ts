import { markReachable } from '@/core/connectivity'

import { AuthOperationCancelledError } from '../errors'
import type { Adapter } from '../identityServer'
import { clearSignedOutMark } from '../signedOutMark'
import { withWebSessionLock } from '../webSessionLock'
import { readStoredWebTokens } from '../webTokenStorage'
import { invalidateSession } from './ending'
import { enterOfflineSession } from './offline'
import { readUserFromClaims } from './profile'
import type { RecoveryTrigger } from './recoveryReport'
import { secondsUntilExpiry, type Session } from './state'
import { adoptStoredTokens, assertEpoch, isSessionRejected, refreshAdapter } from './tokens'

const REFRESH_LEAD = 60
/** An access token that lives no longer than this is refreshed before it is used. */
export const MIN_VALIDITY = 30

export function scheduleRefresh(session: Session): void {
  session.cancelRefresh()
  const adapter = session.adapter.value
  const { exp, iat = 0 } = adapter?.tokenParsed ?? {}
  if (!adapter?.authenticated || exp === undefined || session.isSessionExpired.value) return
  // Tokens that live shorter than the lead would be refreshed without end.
  const lead = exp - iat > REFRESH_LEAD ? REFRESH_LEAD : (exp - iat) / 2
  const delay = Math.max(0, secondsUntilExpiry(adapter) - lead)
  session.refreshTimer = setTimeout(() => void refreshToken(session), delay * 1000)
}

/** Makes an adapter with tokens the session of this tab; refused for another person's. */
export function publishOnlineSession(
  session: Session,
  adapter: Adapter,
  trigger: RecoveryTrigger,
  expectedSubject?: string | null,
): boolean {
  if (expectedSubject && adapter.subject !== expectedSubject) return false
  session.step('unverified')
  session.adapter.value = adapter
  session.signalTokenChange()
  session.offlineAccessToken.value = null
  session.isSessionExpired.value = false
  readUserFromClaims(session, adapter.tokenParsed)
  scheduleRefresh(session)
  session.report.succeed(trigger)
  session.cancelRecovery()
  session.authMode.value = 'online'
  clearSignedOutMark()
  markReachable()
  return true
}

export function refreshToken(session: Session): Promise<boolean> {
  session.refreshing ??= refresh(session).finally(() => {
    session.refreshing = null
  })
  return session.refreshing
}

async function refresh(session: Session): Promise<boolean> {
  const adapter = session.adapter.value
  if (!adapter) return false
  const { epoch } = session
  const identityId = session.identityId()
  const scopeId = session.authorizationScopeId.value
  const isCurrent = (): boolean => session.epoch === epoch && session.identityId() === identityId
  try {
    await refreshUnderLock(session, adapter, epoch)
    if (!isCurrent()) return false
    session.signalTokenChange()
    readUserFromClaims(session, adapter.tokenParsed)
    scheduleRefresh(session)
    return true
  } catch (error) {
    if (!isCurrent() || error instanceof AuthOperationCancelledError) return false
    if (isSessionRejected(error)) {
      await invalidateSession(session, {
        clearTokens: true,
        trigger: 'token_expired',
        allowAuthenticatedCleanup: false,
        expected: { epoch, identityId },
      })
      return false
    }
    const isOffline = enterOfflineSession(session, readStoredWebTokens(), {
      reason: 'token_refresh_failed',
      trigger: 'token_expired',
      expected: { identityId, scopeId },
    })
    if (isOffline)
      console.warn('[auth] web refresh was inconclusive, entering offline mode:', error)
    return isOffline
  }
}

/** Another tab may have refreshed meanwhile; then its tokens serve here too. */
async function refreshUnderLock(session: Session, adapter: Adapter, epoch: number): Promise<void> {
  const assertCurrent = (): void => {
    assertEpoch(session, epoch)
    if (session.adapter.value !== adapter) throw new AuthOperationCancelledError()
  }
  await withWebSessionLock(async (guard) => {
    await guard.assertOwned()
    assertCurrent()
    const stored = readStoredWebTokens()
    if (!stored && session.claim) throw new Error('Session is invalid: another tab has ended it')
    // Not by the tokens: a full storage still holds those that this tab has used up since.
    const isOwn = stored?.generation === session.claim?.generation
    const isAdopted =
      stored !== null && !isOwn && adoptStoredTokens(session, adapter, stored, adapter.subject)
    if (isAdopted && secondsUntilExpiry(adapter) > MIN_VALIDITY) return
    await refreshAdapter(session, adapter, guard)
    assertCurrent()
  })
}
