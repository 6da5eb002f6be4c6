import { isConnectivityImpaired } from '@/core/connectivity'
import { withTimeout } from '@/core/timeout'
import { buildAuthorizationScopeId } from '@/domain/authorizationScope'

import {
  createAdapter,
  hasOidcCallbackInUrl,
  sendAuthPhaseBeacon,
  startAdapter,
  type Adapter,
} from '../identityServer'
import type { LeaseGuard } from '../lease'
import { readOfflineSessionSnapshot, clearOfflineSessionSnapshot } from '../offlineSnapshot'
import { clearProfileHints, readProfileHint } from '../profileHint'
import { clearIdentityQueryCache } from '../queryCache'
import { clearWebRefreshAttemptBudget } from '../refreshBudget'
import { teardownIdentityState } from '../teardown'
import { withWebSessionLock } from '../webSessionLock'
import { readStoredWebTokens, type StoredWebTokens } from '../webTokenStorage'
import { dropSession, invalidateSession } from './ending'
import { enterOfflineSession } from './offline'
import { MIN_VALIDITY, publishOnlineSession } from './online'
import { trackOperation } from './recovery'
import { secondsUntilExpiry, type Session } from './state'
import {
  adoptStoredTokens,
  clearStoredTokens,
  isSessionRejected,
  isUsable,
  refreshAdapter,
  storeNewTokens,
} from './tokens'

const START_BUDGET = 3000
const CALLBACK_BUDGET = 15_000

/** The adapter's error object for an answer such as "login_required": nobody is signed in. */
const isSignInRefusal = (error: unknown): boolean =>
  typeof error === 'object' && error !== null && !(error instanceof Error) && 'error' in error

/** Whether the page begins with a session, online or offline. */
export async function startWebSession(session: Session): Promise<boolean> {
  const hasCallback = hasOidcCallbackInUrl()
  if (hasCallback) sendAuthPhaseBeacon('callback-detected')
  else if (isConnectivityImpaired() && enterOfflineSession(session, readStoredWebTokens())) {
    return true
  }

  const start = new Start(session, hasCallback ? CALLBACK_BUDGET : START_BUDGET)
  try {
    const operation = trackOperation(session, start.run())
    return await withTimeout(operation, start.timeLeft(), 'Keycloak init timeout')
  } catch (error) {
    start.abandon()
    if (hasCallback) throw error
    // A slow identity server or a busy lock must not keep anybody from what the device holds.
    const reason = start.timeLeft() > 0 ? 'bootstrap_failed' : 'bootstrap_timeout'
    console.warn('[auth] session start was inconclusive:', error)
    return enterOfflineSession(session, readStoredWebTokens(), { reason })
  }
}

class Start {
  readonly #deadline: number
  readonly #recoveryGeneration: number
  #isAbandoned = false

  constructor(
    private readonly session: Session,
    budget: number,
  ) {
    this.#deadline = Date.now() + budget
    this.#recoveryGeneration = session.recoveryGeneration
  }

  timeLeft(): number {
    return Math.max(0, this.#deadline - Date.now())
  }

  /** What it still finds out is published nowhere. */
  abandon(): void {
    this.#isAbandoned = true
  }

  #isCurrent(): boolean {
    return !this.#isAbandoned && this.session.recoveryGeneration === this.#recoveryGeneration
  }

  async run(): Promise<boolean> {
    const { session } = this
    const adapter = await withWebSessionLock((guard) => this.#authenticate(guard), this.timeLeft())
    const hasOfflineSession = session.authMode.value === 'offline' && session.user.value !== null
    if (!this.#isCurrent() || !adapter) return hasOfflineSession
    if (adapter.authenticated) {
      const expectedSubject = hasOfflineSession ? session.identityId() : null
      if (publishOnlineSession(session, adapter, 'bootstrap', expectedSubject)) return true
      // Not awaited: cleaning up may send requests, and those wait for this start.
      void invalidateSession(session, {
        clearTokens: false,
        reason: 'identity_mismatch',
        trigger: 'bootstrap',
      })
      return false
    }
    if (hasOfflineSession) return true
    dropSession(session)
    session.adapter.value = adapter
    session.isSessionExpired.value = false
    return false
  }

  async #authenticate(guard: LeaseGuard): Promise<Adapter | null> {
    const { session } = this
    await guard.assertOwned()
    const adapter = createAdapter()
    try {
      await startAdapter(adapter, this.timeLeft())
    } catch (error) {
      if (!isSignInRefusal(error)) throw error
    }
    if (!this.#isCurrent()) return null
    if (adapter.authenticated) {
      await storeNewTokens(session, adapter)
      return adapter
    }
    const stored = readStoredWebTokens()
    return stored ? this.#continueStored(adapter, stored, guard) : adapter
  }

  async #continueStored(
    adapter: Adapter,
    stored: StoredWebTokens,
    guard: LeaseGuard,
  ): Promise<Adapter | null> {
    const { session } = this
    if (!isUsable(stored)) {
      console.warn('[auth] stored session is unusable, retrying clean')
      session.claim = stored
      clearStoredTokens(session, stored)
      return adapter
    }
    try {
      adoptStoredTokens(session, adapter, stored)
      if (secondsUntilExpiry(adapter) > MIN_VALIDITY) return adapter
      await refreshAdapter(session, adapter, guard)
      if (!this.#isCurrent()) return null
      return adapter
    } catch (error) {
      if (!this.#isCurrent()) return null
      if (!isSessionRejected(error)) throw error
      console.warn('[auth] Keycloak rejected the stored session; clearing it:', error)
      await clearRejectedSession(session, stored, guard)
      const clean = createAdapter()
      await startAdapter(clean, this.timeLeft())
      return clean
    }
  }
}

async function clearRejectedSession(
  session: Session,
  stored: StoredWebTokens,
  guard: LeaseGuard,
): Promise<void> {
  const identityId = stored.ownerIdentityId
  const snapshot = await readOfflineSessionSnapshot()
  const owner = snapshot?.identityId === identityId ? snapshot : readProfileHint(identityId)
  const scope = owner && buildAuthorizationScopeId({ identityId, ...owner })
  session.step('unverified')
  dropSession(session)
  session.report.close()
  session.report.sessionInvalid('session_invalid', 'bootstrap')
  await guard.assertOwned()
  session.claim = stored
  clearStoredTokens(session, stored)
  await clearWebRefreshAttemptBudget(stored.refreshToken)
  clearProfileHints(identityId)
  if (!snapshot || snapshot.identityId === identityId) void clearOfflineSessionSnapshot()
  await teardownIdentityState(scope, { allowAuthenticatedCleanup: false })
  await clearIdentityQueryCache()
}
