import { ref } from 'vue'

import { isNative } from '@/core/platform'

import { isInFront } from './inFront'
import type { RestTimerRecord } from './records'
import {
  cancelRestTimerSignal,
  checkRestTimerSignalStatus,
  scheduleRestTimerSignal,
} from './signal'
import { changeTimer, ownerId, refreshTimer, timer, withTabLock } from './store'
import { clearSignalWish } from './transitions'
import type { RestTimerSignalStatus, RestTimerSignalTarget } from './types'

const LOCK = 'palvano-rest-timer-signal-sync-authz-v2'

export const signalStatus = ref<RestTimerSignalStatus>('idle')

/** A tap on the signal opens the workout, so timers without a workout get no signal. */
function findTarget(): RestTimerSignalTarget | null {
  refreshTimer()
  if (timer.value?.status !== 'running' || !timer.value.returnPath) return null
  const { ownerId, timerId, revision, endAt, returnPath } = timer.value
  return endAt === null ? null : { ownerId, timerId, revision, endAt, returnPath }
}

const isStillWanted = ({ timerId, revision }: RestTimerSignalTarget): boolean => {
  const target = findTarget()
  return target?.timerId === timerId && target.revision === revision
}

export async function updateSignalStatus(): Promise<void> {
  const owner = ownerId.value
  const status = await checkRestTimerSignalStatus(owner)
  if (ownerId.value === owner) signalStatus.value = status
}

async function schedule(target: RestTimerSignalTarget): Promise<void> {
  let status: RestTimerSignalStatus = 'schedule-failed'
  try {
    status = await scheduleRestTimerSignal(target)
  } catch (error) {
    console.warn('[rest-timer] background schedule failed:', error)
  }
  if (!isStillWanted(target)) return
  signalStatus.value = status
  // `signalSyncPending` stays set, and the next tab that synchronises tries again.
  if (status === 'schedule-failed') return
  await changeTimer((stored) =>
    stored?.revision === target.revision && stored.signalSyncPending
      ? clearSignalWish(stored)
      : undefined,
  )
}

/** Schedules the background signal for the running timer, unless that is done; `isAnew` forces it. */
export async function arrangeSignal(isAnew = false): Promise<void> {
  const wish = findTarget()
  if (!wish) return
  await withTabLock(`${LOCK}:${wish.ownerId}:${wish.timerId}`, async () => {
    const target = findTarget()
    if (!target || !(isAnew || timer.value?.signalSyncPending)) return
    // While a native application is in the foreground, the page announces the end.
    if (isNative() && isInFront.value) return updateSignalStatus()
    await schedule(target)
    if (isNative() && isInFront.value) await cancelRestTimerSignal(target)
  })
}

/** Cancels the scheduled signal of a timer that was changed, stopped or announced by a page. */
export async function withdrawSignal(former: RestTimerRecord | null | undefined): Promise<void> {
  const isArranged = former?.status !== 'paused' && former?.completionDelivered === false
  if (isArranged && former.returnPath) await cancelRestTimerSignal(former)
}
