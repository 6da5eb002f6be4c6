import { effectScope, watch, watchEffect } from 'vue'

import { useConnectivity } from '@/core/connectivity'
import { isNative } from '@/core/platform'
import type { RestTimerCompletedDetail } from '@/notifications/showForegroundPush'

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
import { retryPendingRestTimerCancellations, writeRestTimerSuppression } from './signal'
import { arrangeSignal, updateSignalStatus, withdrawSignal } from './signalSync'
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

/** After a reload, a rest that ended longer ago is nobody's concern any more. */
const MEMORY = 300_000

declare global {
  interface WindowEventMap {
    'palvano:rest-timer-completed': CustomEvent<RestTimerCompletedDetail>
    'palvano:push-registration-changed': CustomEvent<{ ownerId: string }>
  }
}

let isListening = false

/** The device is known by another name: the signal has to be ordered anew. */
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

/** In the native shells the device tells of the end as long as the application is out of sight. */
async function handOverNativeSignal(): Promise<void> {
  if (!isInFront.value) return arrangeSignal(true)
  await withdrawSignal(timer.value)
  await updateSignalStatus()
}

async function catchUpWithService(): Promise<void> {
  if (ownerId.value === null) return
  await retryPendingRestTimerCancellations(ownerId.value)
  await arrangeSignal()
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
    watchEffect(() => {
      const isRunning = timer.value?.status === 'running'
      keepScreenOn(settings.value.wakeLockEnabled && isRunning && isInFront.value)
    })
  })
}

/** What a page finds when it opens; gives the timer that is over. */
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
 * Binds the tab to the timer of the confirmed person. Without one it leaves everything as it is: they
 * may only wait for their confirmation, and whoever signs out ends their timer themselves.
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
    // Nothing may be sent for another person than the one who is signed in.
    if (over && over.ownerId !== scopeId) await writeRestTimerSuppression(over)
    else await withdrawSignal(over)
  }
  await catchUpWithService()
  await updateSignalStatus()
}

/** Also for tabs that have not opened the timer; the service is told while the person may still ask it. */
export async function cancelRestTimerOnLogout(scopeId = ownerId.value): Promise<void> {
  const ended = await withStorageLock(() => {
    if (scopeId === null || findOwnerEpoch(scopeId) === null) return null // it is somebody else's by now
    const found = readAnyTimer()
    if (found) tellOtherTabs(null, removeTimer(found))
    claimOwnership(null)
    return found
  })
  ownerId.value = null
  refreshTimer()
  await withdrawSignal(ended)
}
