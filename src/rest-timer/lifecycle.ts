import { effectScope, watch, watchEffect } from 'vue'

import { useConnectivity } from '@/core/connectivity'
import { isNative } from '@/core/platform'
import type { RestTimerCompletedDetail } from '@/notifications/showForegroundPush'

import { catchUpWithService } from './catchUp'
import { checkClock, tellPushedEnd, scheduleTick } from './completion'
import { followNativeApp, isInFront, updateInFront } from './inFront'
import {
  claimOwnership,
  findOwnerEpoch,
  forgetUnkept,
  readAnyTimer,
  removeTimer,
  writeTimer,
  type RestTimerRecord,
} from './records'
import { settings } from './settings'
import { cancelRestTimerSignal, writeRestTimerSuppression } from './signal'
import { arrangeSignal, updateSignalStatus, withdrawSignal } from './signalSync'
import { prepareSoundByTouch } from './sound'
import { spareSignals } from './spareSignal'
import {
  tellOtherTabs,
  changeTimer,
  channel,
  ownerId,
  refreshTimer,
  timer,
  withStorageLock,
} from './store'
import { complete, isForgotten, latenessOf, wishForSignal } from './transitions'
import { keepScreenOn } from './wakeLock'

/** After a reload, a rest that ended longer ago isn't shown any more. */
const MEMORY = 300_000

declare global {
  interface WindowEventMap {
    'palvano:rest-timer-completed': CustomEvent<RestTimerCompletedDetail>
    'palvano:push-registration-changed': CustomEvent<{ ownerId: string }>
  }
}

let isListening = false

/** Schedules the signal again with a new revision, since the former one is cancelled or of no use. */
async function renewSignal(): Promise<void> {
  const change = await changeTimer((stored, { allocateRevision }) =>
    stored?.status === 'running'
      ? { ...stored, revision: allocateRevision(), ...wishForSignal() }
      : undefined,
  )
  if (!change?.before) return
  await writeRestTimerSuppression(change.before)
  await arrangeSignal()
}

/** In native shells, a local notification announces the end while the application is in the background. */
async function handOverNativeSignal(): Promise<void> {
  if (!isInFront.value) return arrangeSignal(true)
  await withdrawSignal(timer.value)
  await updateSignalStatus()
}

function listen(): void {
  if (isListening) return
  isListening = true
  window.addEventListener('storage', ({ key }) => {
    forgetUnkept(key)
    refreshTimer()
  })
  channel.addEventListener('message', refreshTimer)
  document.addEventListener('visibilitychange', updateInFront)
  window.addEventListener('pageshow', () => void checkClock())
  window.addEventListener('palvano:rest-timer-completed', ({ detail }) => {
    detail.delivery = tellPushedEnd(detail.timerId, detail.revision)
  })
  window.addEventListener('palvano:push-registration-changed', ({ detail }) => {
    if (detail.ownerId === ownerId.value) void renewSignal()
  })
  useConnectivity().onReconnect(() => void catchUpWithService())
  if (isNative()) followNativeApp()

  effectScope(true).run(() => {
    watch(timer, scheduleTick, { immediate: true })
    watch(isInFront, () => {
      void checkClock()
      if (isNative()) void handOverNativeSignal()
    })
    spareSignals(renewSignal)
    watchEffect(() => {
      const isRunning = timer.value?.status === 'running'
      keepScreenOn(settings.value.wakeLockEnabled && isRunning && isInFront.value)
      prepareSoundByTouch(settings.value.soundEnabled && isRunning)
    })
  })
}

/** Ends the signal of another person's timer, which the service wouldn't cancel for this sign-in. */
async function silence(former: RestTimerRecord): Promise<void> {
  if (isNative()) await cancelRestTimerSignal(former)
  else await writeRestTimerSuppression(former)
}

/** Cleans up the stored timer when a page opens. Returns it if it has ended or belongs to somebody else. */
function settleFoundTimer(scopeId: string): RestTimerRecord | null {
  claimOwnership(scopeId)
  const found = readAnyTimer()
  if (!found) return null
  const isOwn = found.ownerId === scopeId && found.ownerEpoch === findOwnerEpoch(scopeId)
  const lateness = latenessOf(found)
  const isAlive = found.status !== 'completed' && lateness < 0 && !isForgotten(found)
  if (isOwn && isAlive) return null
  if (isOwn && found.status === 'running' && lateness >= 0 && lateness <= MEMORY) {
    const ended = { ...complete(found, true), endAt: null }
    writeTimer(ended)
    tellOtherTabs(ended)
  } else {
    tellOtherTabs(null, removeTimer(found))
  }
  return found
}

/**
 * Shows the timer of the confirmed person. Null changes nothing: the person may not be confirmed yet, and
 * a sign-out ends the timer by `cancelRestTimerOnLogout`.
 */
export async function initialize(scopeId: string | null): Promise<void> {
  listen()
  if (scopeId === null) return
  const isKnown = ownerId.value === scopeId
  ownerId.value = scopeId
  if (isKnown) {
    await checkClock()
  } else {
    const over = await withStorageLock(() => settleFoundTimer(scopeId))
    refreshTimer()
    if (over && over.ownerId !== scopeId) await silence(over)
    else await withdrawSignal(over)
    if (isNative()) await handOverNativeSignal()
  }
  await catchUpWithService()
  await updateSignalStatus()
}

/** Call this within `withStorageLock`. */
function removeAnyTimer(): RestTimerRecord | null {
  const found = readAnyTimer()
  if (found) tellOtherTabs(null, removeTimer(found))
  claimOwnership(null)
  return found
}

/** Must run before the tokens are removed: the service is asked to cancel the signal. */
export async function cancelRestTimerOnLogout(scopeId = ownerId.value): Promise<void> {
  const ended = await withStorageLock(() => {
    const isAnothers = scopeId === null || findOwnerEpoch(scopeId) === null
    return isAnothers ? null : removeAnyTimer()
  })
  ownerId.value = null
  refreshTimer()
  await withdrawSignal(ended)
}

/** Call this when nobody is signed in: removes the timer of a session that has ended without a sign-out. */
export async function endLeftTimer(): Promise<void> {
  const left = await withStorageLock(removeAnyTimer)
  if (left) await silence(left)
}
