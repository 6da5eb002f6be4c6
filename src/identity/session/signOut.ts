import { probeIdentityServer } from '../identityServer'
import { replaceCurrentRoute } from '../navigation'
import { clearOfflineSessionSnapshot } from '../offlineSnapshot'
import { clearProfileHints } from '../profileHint'
import { clearIdentityQueryCache } from '../queryCache'
import { clearWebRefreshAttemptBudget } from '../refreshBudget'
import { markSignedOut } from '../signedOutMark'
import { teardownIdentityState } from '../teardown'
import { withWebSessionLock } from '../webSessionLock'
import { readStoredWebTokens, webTokenStorage } from '../webTokenStorage'
import { dropSession } from './ending'
import type { Session } from './state'

const WELCOME_PATH = '/welcome'

/** Also what another tab has refreshed since, but never the tokens of somebody else. */
async function forgetTokensOf(identityId: string | null): Promise<void> {
  async function forget(): Promise<void> {
    const stored = readStoredWebTokens()
    if (!stored || stored.ownerIdentityId !== identityId) return
    webTokenStorage.clear({ expectedIdentityId: identityId })
    await clearWebRefreshAttemptBudget(stored.refreshToken)
  }
  try {
    await withWebSessionLock(forget)
  } catch (error) {
    console.warn('[auth] web persistence cleanup on logout failed:', error)
    await forget() // the tab that holds the lock writes nothing into an emptied storage
  }
}

export async function signOut(session: Session, redirectPath?: string): Promise<void> {
  session.advanceEpoch()
  session.cancelRecovery()
  session.cancelRefresh()
  session.report.close()
  const identityId = session.identityId()
  const scope = session.durableAuthorizationScopeId.value
  const adapter = session.adapter.value
  clearProfileHints(identityId)
  void clearOfflineSessionSnapshot()
  session.claim = null
  session.step('unverified')
  dropSession(session)
  session.isSessionExpired.value = false

  const [isServerThere] = await Promise.all([
    adapter !== null && probeIdentityServer(),
    forgetTokensOf(identityId),
    teardownIdentityState(scope, { allowAuthenticatedCleanup: false }),
    clearIdentityQueryCache(),
  ])
  if (adapter && isServerThere) {
    await adapter.logout({ redirectUri: location.origin + (redirectPath ?? '') })
  } else {
    markSignedOut()
    await replaceCurrentRoute(redirectPath ?? WELCOME_PATH)
  }
}
