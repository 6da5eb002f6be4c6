import type { LeaseGuard } from '../lease'
import { clearOfflineSessionSnapshot } from '../offlineSnapshot'
import { clearProfileHints } from '../profileHint'
import { clearIdentityQueryCache } from '../queryCache'
import { clearWebRefreshAttemptBudget } from '../refreshBudget'
import { teardownIdentityState } from '../teardown'
import { withWebSessionLock } from '../webSessionLock'
import type { RecoveryReason, RecoveryTrigger } from './recoveryReport'
import type { Session } from './state'
import { clearStoredTokens } from './tokens'

/** The person stays on screen behind the notice; nothing works any more until a reload. */
export function handleSessionExpired(session: Session): void {
  if (session.isSessionExpired.value) return
  session.step('unverified')
  session.isSessionExpired.value = true
  session.cancelRecovery()
  session.cancelRefresh()
}

interface Invalidation {
  /** False when the tokens now belong to somebody else who signed in here. */
  clearTokens: boolean
  reason?: RecoveryReason
  trigger: RecoveryTrigger
  allowAuthenticatedCleanup?: boolean
  /** The session that the caller judged: another one is left alone. */
  expected?: { epoch: number; identityId: string | null }
  /** Given by callers that hold the session lock. */
  guard?: LeaseGuard
}

async function forgetTokens(session: Session, guard?: LeaseGuard): Promise<void> {
  const { claim } = session
  const refreshToken = session.adapter.value?.refreshToken ?? claim?.refreshToken
  const clear = async (held: LeaseGuard): Promise<void> => {
    await held.assertOwned()
    clearStoredTokens(session, claim)
    await clearWebRefreshAttemptBudget(refreshToken)
  }
  try {
    await (guard ? clear(guard) : withWebSessionLock(clear))
  } catch (error) {
    console.warn('[auth] departing web-session persistence cleanup failed:', error)
  }
}

/** Ends a session that the identity server or another tab has ended. */
export async function invalidateSession(
  session: Session,
  { clearTokens, reason = 'session_invalid', trigger, expected, guard, ...cleanup }: Invalidation,
): Promise<void> {
  const identityId = session.identityId()
  const isOther =
    expected && (expected.epoch !== session.epoch || expected.identityId !== identityId)
  if (isOther) return
  const scope = session.durableAuthorizationScopeId.value
  session.advanceEpoch()
  session.step('unverified')
  session.report.sessionInvalid(reason, trigger)
  session.cancelRecovery()
  const forgotten = clearTokens ? forgetTokens(session, guard) : null
  clearProfileHints(identityId)
  void clearOfflineSessionSnapshot()
  dropSession(session)
  handleSessionExpired(session)
  await Promise.all([forgotten, teardownIdentityState(scope, cleanup), clearIdentityQueryCache()])
}

export function dropSession(session: Session): void {
  session.adapter.value = null
  session.offlineAccessToken.value = null
  session.user.value = null
  session.authMode.value = 'online'
}

/** Somebody else signed in in another tab: this one lets go, and leaves their tokens alone. */
export function leaveToOtherIdentity(session: Session, identityId: string | null): void {
  if (!identityId || session.identityId() !== identityId) return
  const scope = session.durableAuthorizationScopeId.value
  session.advanceEpoch()
  session.report.close()
  dropSession(session)
  handleSessionExpired(session)
  Promise.all([
    teardownIdentityState(scope, { allowAuthenticatedCleanup: false }),
    clearIdentityQueryCache(),
  ]).catch((error: unknown) => {
    console.warn('[auth] cross-tab identity teardown failed:', error)
  })
}
