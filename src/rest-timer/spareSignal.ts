import { watch } from 'vue'

import { countsSilentPushes } from '@/push/countsSilentPushes'
import { findWorkerRegistration } from '@/push/worker'

import { isInFront } from './inFront'
import { withdrawSignal } from './signalSync'
import { now, timer } from './store'
import { latenessOf } from './transitions'

/** Milliseconds before the end of a rest, enough for a slow connection. */
const LEAD = 5000

/** Identifies the running timer while a page in front is about to announce its end. */
function findOwnEnd(): string | null {
  void now.value // a dependency: the clock
  if (timer.value?.status !== 'running' || !isInFront.value) return null
  return latenessOf(timer.value) >= -LEAD ? identify() : null
}

const identify = (): string => `${timer.value?.timerId} ${timer.value?.revision}`

/**
 * Where each push has to show a notification, a page in front withdraws the signal shortly before the end of
 * a rest. `renew` orders it again when the page goes to the back after that.
 */
export function spareSignals(renew: () => Promise<void>): void {
  let spared: string | null = null

  async function spare(end: string): Promise<void> {
    if (!(await countsSilentPushes(await findWorkerRegistration()))) return
    if (findOwnEnd() !== end) return
    spared = end
    await withdrawSignal(timer.value)
  }

  watch(findOwnEnd, (end) => {
    if (end) void spare(end)
    else if (timer.value?.status === 'running' && spared === identify()) void renew()
  })
}
