import { watch } from 'vue'

import {
  clearReachable,
  isConnectivityImpaired,
  markReachable,
  useConnectivity,
} from '@/core/connectivity'
import { reportOperationalEvent } from '@/core/operationalEvents'

import { createAdapter, probeIdentityServer, startAdapter } from '../identityServer'
import type { LeaseGuard } from '../lease'
import { withWebSessionLock } from '../webSessionLock'
import { readStoredWebTokens } from '../webTokenStorage'
import { invalidateSession } from './ending'
import { enterOfflineSession } from './offline'
import { MIN_VALIDITY, publishOnlineSession, refreshToken, scheduleRefresh } from './online'
import type { RecoveryTrigger } from './recoveryReport'
import { secondsUntilExpiry, type Session } from './state'
import {
  adoptStoredTokens,
  isOutOfReach,
  isSessionRejected,
  isUsable,
  refreshAdapter,
} from './tokens'

const RETRY_DELAY = 15_000
const REFRESH_ON_RETURN = 120

const isVisible = (): boolean => document.visibilityState === 'visible'

/** Online there is nothing to get back, but a probe may show that the network is there again. */
function isEligible(session: Session): boolean {
  if (!isVisible()) return false
  return session.authMode.value === 'offline'
    ? session.user.value !== null
    : isConnectivityImpaired()
}

function scheduleRecovery(session: Session): void {
  const isBusy = session.recovering || session.recoveryTimer || session.operation
  if (isBusy || !isEligible(session)) return
  session.recoveryTimer = setTimeout(() => {
    void recover(session, 'scheduled_retry')
  }, RETRY_DELAY)
}

/** A start or a recovery under way: attempts wait for it, and one follows when it has settled. */
export function trackOperation<T>(session: Session, operation: Promise<T>): Promise<T> {
  const settled = Promise.allSettled([operation]).finally(() => {
    if (session.operation !== settled) return
    session.operation = null
    scheduleRecovery(session)
  })
  session.operation = settled
  return operation
}

export function recover(session: Session, trigger: RecoveryTrigger): Promise<boolean> {
  session.recovering ??= attempt(session, trigger).finally(() => {
    session.recovering = null
    scheduleRecovery(session)
  })
  return session.recovering
}

async function attempt(session: Session, trigger: RecoveryTrigger): Promise<boolean> {
  clearTimeout(session.recoveryTimer)
  session.recoveryTimer = undefined
  const { recoveryGeneration } = session
  const isOvertaken = (): boolean => session.recoveryGeneration !== recoveryGeneration
  await Promise.allSettled([session.refreshing, session.operation])
  if (isOvertaken()) return false
  if (!isEligible(session)) return session.authMode.value === 'online'
  if (isConnectivityImpaired() && !(await isIdentityServerBack(session, trigger))) return false
  if (isOvertaken()) return false
  if (session.authMode.value === 'online') return true
  // Online without the API would only lead back here.
  if (isConnectivityImpaired()) return false
  session.report.countAttempt(trigger)
  return trackOperation(session, returnOnline(session, trigger, isOvertaken))
}

async function isIdentityServerBack(session: Session, trigger: RecoveryTrigger): Promise<boolean> {
  const wasOnline = session.authMode.value === 'online'
  const startedAt = Date.now()
  if (!(await probeIdentityServer())) return false
  markReachable()
  if (wasOnline && session.authMode.value === 'online') {
    reportOperationalEvent({
      eventType: 'external_auth_probe_succeeded',
      reason: 'none',
      trigger,
      result: 'probe_reachable',
      durationMs: Date.now() - startedAt,
      attemptCount: 1,
    })
  }
  return true
}

async function returnOnline(
  session: Session,
  trigger: RecoveryTrigger,
  isOvertaken: () => boolean,
): Promise<boolean> {
  const expected = { epoch: session.epoch, identityId: session.identityId() }
  const isCurrent = (): boolean =>
    !isOvertaken() &&
    session.epoch === expected.epoch &&
    session.identityId() === expected.identityId &&
    session.authMode.value === 'offline'
  const end = async (clearTokens: boolean, guard: LeaseGuard): Promise<false> => {
    const reason = clearTokens ? 'session_invalid' : 'identity_mismatch'
    await invalidateSession(session, { clearTokens, reason, trigger, expected, guard })
    return false
  }

  return withWebSessionLock(async (guard) => {
    await guard.assertOwned()
    const stored = readStoredWebTokens()
    if (!isCurrent()) return false
    // Signed out in another tab, or replaced by somebody else there.
    if (stored?.ownerIdentityId !== expected.identityId) return end(false, guard)
    if (!isUsable(stored)) return end(true, guard)
    try {
      const adapter = createAdapter()
      await startAdapter(adapter)
      if (!isCurrent()) return false
      adoptStoredTokens(session, adapter, stored)
      if (secondsUntilExpiry(adapter) <= MIN_VALIDITY) {
        await refreshAdapter(session, adapter, guard)
        if (!isCurrent()) return false
      }
      const isPublished = publishOnlineSession(session, adapter, trigger, expected.identityId)
      return isPublished || (await end(false, guard))
    } catch (error) {
      if (!isCurrent()) return false
      if (isSessionRejected(error)) return end(true, guard)
      if (isOutOfReach(error)) clearReachable()
      console.warn('[auth] offline→online recovery failed, will retry:', error)
      return false
    }
  }).catch(() => false) // the lock was not to be had: the next attempt follows
}

/** Goes on with what the device holds, for pages that can't reach the identity server. */
export function resumeOfflineSession(session: Session): boolean {
  const { user, authMode } = session
  if (authMode.value === 'offline' && user.value) return true
  const expected = user.value
    ? { identityId: user.value.identityId, scopeId: session.authorizationScopeId.value }
    : undefined
  if (!enterOfflineSession(session, readStoredWebTokens(), { expected })) return false
  if (!isConnectivityImpaired()) void recover(session, 'bootstrap')
  return true
}

function refreshOnReturn(session: Session): void {
  const adapter = session.adapter.value
  if (!adapter?.authenticated || session.isSessionExpired.value) return
  if (secondsUntilExpiry(adapter) < REFRESH_ON_RETURN) void refreshToken(session)
  else scheduleRefresh(session)
}

/** Returns the function that takes the listeners away again. */
export function installSessionListeners(session: Session): () => void {
  watch(session.authMode, () => scheduleRecovery(session))
  const forgetReconnects = useConnectivity().onReconnect(() => void recover(session, 'online'))
  const listeners = new AbortController()
  const { signal } = listeners
  window.addEventListener('online', () => void recover(session, 'online'), { signal })
  window.addEventListener(
    'offline',
    () => {
      clearReachable()
      scheduleRecovery(session)
    },
    { signal },
  )
  document.addEventListener(
    'visibilitychange',
    () => {
      if (!isVisible()) {
        clearTimeout(session.recoveryTimer)
        session.recoveryTimer = undefined
      } else if (isEligible(session)) void recover(session, 'visibility')
      else refreshOnReturn(session)
    },
    { signal },
  )
  return () => {
    listeners.abort()
    forgetReconnects()
    session.cancelRecovery()
    session.cancelRefresh()
    session.report.close()
  }
}
