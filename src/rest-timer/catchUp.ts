import { getRetryDelay, isConnectivityImpaired } from '@/core/connectivity'

import { retryPendingRestTimerCancellations } from './signal'
import { arrangeSignal, signalStatus } from './signalSync'
import { ownerId, timer } from './store'

let failures = 0
let pause: ReturnType<typeof setTimeout> | undefined
let isAskedFor = false

function endPause(): void {
  pause = undefined
  // Without a connection, its return leads here again.
  if (isAskedFor && !isConnectivityImpaired()) void catchUpWithService()
  isAskedFor = false
}

/**
 * Sends what the service doesn't know yet of the timer, after a failure with a growing pause. While only the
 * service's part for rest timers is down, each failure makes the connection doubtful, and the next probe
 * reports it as restored.
 */
export async function catchUpWithService(): Promise<void> {
  if (pause) isAskedFor = true
  if (pause || ownerId.value === null) return
  const isCancellingRefused = await retryPendingRestTimerCancellations(ownerId.value)
  await arrangeSignal()
  const isOrderRefused = timer.value?.signalSyncPending && signalStatus.value === 'schedule-failed'
  if (!isCancellingRefused && !isOrderRefused) {
    failures = 0
    return
  }
  clearTimeout(pause)
  pause = setTimeout(endPause, getRetryDelay(failures))
  failures += 1
}
