/*
 * Brings offline sessions back online, and clears the "no connection" state for online ones.
 * Timers, reconnects and the return to a visible page lead to one shared attempt, which checks the
 * network, then the service, and then renews the tokens under the session lock. If the session
 * still needs it afterwards and the page is visible, the next attempt is scheduled. The listeners
 * also follow sign-outs in other tabs, and look after the refresh timer when an online page
 * becomes visible.
 */
import { watch } from 'vue'

import {
  clearReachable,
  isConnectivityImpaired,
  markReachable,
  probeServer,
  useConnectivity,
} from '@/core/connectivity'
import { getIdentitySignal } from '@/core/identityChange'
import { reportOperationalEvent } from '@/core/operationalEvents'

import { SessionEndedError, TokensUsedUpError } from '../errors'
import { openAdapter, probeIdentityServer } from '../identityServer'
import { withWebSessionLock } from '../webSessionLock'
import { watchStoredWebTokens } from '../webTokenStorage'
import { expireSession, followOtherTabs } from './ending'
import { enterOfflineSession } from './offline'
import { publishOnlineSession, refreshToken, scheduleRefresh } from './online'
import type { RecoveryTrigger } from './recoveryReport'
import { secondsUntilExpiry, type Session } from './state'
import { renewTokens } from './tokens'

const RETRY_DELAY = 15_000
const REFRESH_ON_RETURN = 120

const isVisible = (): boolean => document.visibilityState === 'visible'

/**
 * Tokens that need a new sign-in would be refused again, so such a session stays offline.
 */
const mayReturn = ({ authMode, needsSignIn }: Session): boolean =>
  authMode.value === 'offline' && !needsSignIn.value

/** An online session needs no recovery, but a probe can end the "no connection" state. */
const mayRecover = (session: Session): boolean =>
  isVisible() && (mayReturn(session) || isConnectivityImpaired())

/**
 * Sets no timer on a hidden page: the visibility listener starts a recovery on its return.
 */
function scheduleRecovery(session: Session): void {
  clearTimeout(session.recoveryTimer)
  if (session.recovering || !mayRecover(session)) return
  session.recoveryTimer = setTimeout(() => void recover(session, 'scheduled_retry'), RETRY_DELAY)
}

export function recover(session: Session, trigger: RecoveryTrigger): Promise<void> {
  clearTimeout(session.recoveryTimer)
  // A trigger that arrives during an attempt joins it, and its own name is dropped. `recovering`
  // must be null before `scheduleRecovery` runs, which would otherwise set no timer.
  session.recovering ??= attempt(session, trigger).finally(() => {
    session.recovering = null
    // An attempt triggered by `online` has set this to false, so a failed one has to set it back.
    if (session.authMode.value === 'offline') session.isCutOff.value = true
    scheduleRecovery(session)
  })
  return session.recovering
}

async function attempt(session: Session, trigger: RecoveryTrigger): Promise<void> {
  // A refresh or start in progress may settle the matter itself, so its outcome is awaited, even a
  // failure, and the need for recovery is checked again.
  await Promise.allSettled([session.refreshing, session.starting])
  if (!mayRecover(session)) return
  // Requests wait for the recovery, except right after the network's return: slow answers are normal then.
  if (session.authMode.value === 'offline') session.isCutOff.value = trigger !== 'online'
  if (isConnectivityImpaired() && !(await isNetworkBack(session, trigger))) return
  // Without the API, an online session would go offline again at once.
  if (mayReturn(session) && (await isServiceThere())) await returnOnline(session, trigger)
}

const isServiceThere = async (): Promise<boolean> => !isConnectivityImpaired() || probeServer()

async function isNetworkBack({ authMode }: Session, trigger: RecoveryTrigger): Promise<boolean> {
  const startedAt = Date.now()
  if (!(await probeIdentityServer())) return false
  markReachable()
  if (authMode.value === 'online') {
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

async function returnOnline(session: Session, trigger: RecoveryTrigger): Promise<void> {
  const identity = getIdentitySignal()
  // Waiting for the lock, opening the adapter and renewing can outlast the session. A result for a
  // changed identity, or for a session that is no longer offline, is dropped.
  const isCurrent = (): boolean => !identity.aborted && session.authMode.value === 'offline'
  session.report.countAttempt()
  try {
    await withWebSessionLock(async (guard) => {
      if (!isCurrent()) return
      const adapter = await openAdapter()
      await renewTokens(session, adapter, guard)
      if (isCurrent()) publishOnlineSession(session, adapter, trigger)
    })
  } catch (error) {
    if (!isCurrent()) return
    // Three outcomes: a session that is over expires, used-up tokens keep it offline without
    // further renewals, and other failures leave it offline for the next retry.
    if (error instanceof SessionEndedError) return expireSession(session, trigger)
    if (error instanceof TokensUsedUpError) session.needsSignIn.value = true
    else clearReachable()
    console.warn('[auth] offline→online recovery failed, will retry:', error)
  }
}

/** Continues offline with the stored session. False when the device has no usable one. */
export function resumeOfflineSession(session: Session): boolean {
  // Entering again would replace the claim and reset the cut-off state of a session that is
  // already open.
  if (session.authMode.value === 'offline') return true
  return enterOfflineSession(session, 'offline_session')
}

function refreshOnReturn(session: Session): void {
  const adapter = session.adapter.value
  if (!adapter?.authenticated) return
  // With 90 seconds left, the tokens are renewed now. With 200 left of a 300-second lifetime, the
  // timer is set anew for 140 seconds, as timers can run late in hidden pages.
  if (secondsUntilExpiry(adapter) < REFRESH_ON_RETURN) void refreshToken(session)
  else scheduleRefresh(session)
}

/** Returns the function that removes the listeners. */
export function installSessionListeners(session: Session): () => void {
  const { status, onReconnect } = useConnectivity()
  // Going offline thus starts the retry timer, and coming back with a good connection cancels it.
  watch([session.authMode, status], () => scheduleRecovery(session))
  const forgetReconnects = onReconnect(() => void recover(session, 'online'))
  const listeners = new AbortController()
  const { signal } = listeners
  window.addEventListener('online', () => void recover(session, 'online'), { signal })
  watchStoredWebTokens((stored) => followOtherTabs(session, stored), signal)
  // Frozen pages get no storage events, so changes are read on their return.
  window.addEventListener('pageshow', () => followOtherTabs(session), { signal })
  document.addEventListener(
    'visibilitychange',
    () => {
      // Comes first, since it may expire the session. The branches below then find no adapter to
      // refresh.
      if (isVisible()) followOtherTabs(session)
      if (!isVisible()) clearTimeout(session.recoveryTimer)
      else if (mayRecover(session)) void recover(session, 'visibility')
      else refreshOnReturn(session)
    },
    { signal },
  )
  return () => {
    listeners.abort()
    forgetReconnects()
    clearTimeout(session.recoveryTimer)
    clearTimeout(session.refreshTimer)
    session.report.close()
  }
}
