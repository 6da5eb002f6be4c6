/*
 * Schedules, cancels and reports the background signal for the end of a rest: natively through the
 * local signal, elsewhere through pushes ordered from the service. On the push path, a
 * cancellation is stored as pending before it is sent, and removed once the service has accepted
 * it or no longer knows the device. What stays pending is sent again by the retry function.
 * Scheduling rejects on failure, while cancelling and retrying log the error and answer with a
 * boolean.
 */
import { isConnectivityImpaired } from '@/core/connectivity'
import { ApiError } from '@/core/errors'
import { apiClient, readVoid } from '@/core/http'
import { pathTo, type Path } from '@/core/path'
import { isAndroid, isNative } from '@/core/platform'
import { REST_LIMITS } from '@/domain/figureLimits'
import { writeRestTimerSuppression } from '@/notifications/restTimerSuppression'
import { keepDeviceRegistered } from '@/push/device'
import { getStoredPushRegistrationId } from '@/push/registration'
import { getPushState } from '@/push/state'

import {
  addCancellation,
  pendingCancellations,
  removeCancellation,
  type RestTimerCancellation,
} from './cancellations'
import {
  cancelLocalSignal,
  checkLocalSignal,
  enableLocalSignal,
  requestExactAlarms,
  scheduleLocalSignal,
} from './localSignal'
import type { RestTimerIdentity, RestTimerSignalStatus, RestTimerSignalTarget } from './types'

export { writeRestTimerSuppression }

/**
 * `as const` keeps the values as literal types; as plain strings they would not fit
 * RestTimerSignalStatus in the lookup below.
 */
const PUSH_STATUSES = {
  unsupported: 'unsupported',
  denied: 'permission-denied',
  subscribed: 'ready',
  idle: 'idle',
} as const

export async function checkRestTimerSignalStatus(
  ownerId: string | null,
): Promise<RestTimerSignalStatus> {
  return isNative() ? checkLocalSignal() : PUSH_STATUSES[getPushState(ownerId)]
}

/**
 * The boolean from `subscribe` is ignored, because the status is read anew afterwards; a rejection
 * of `subscribe` reaches the caller.
 */
export async function enableRestTimerSignal(
  ownerId: string | null,
  subscribe: () => Promise<boolean>,
): Promise<RestTimerSignalStatus> {
  if (isNative()) return enableLocalSignal()
  if (getPushState(ownerId) !== 'unsupported') await subscribe()
  return checkRestTimerSignalStatus(ownerId)
}

export async function requestExactRestTimerSignal(): Promise<RestTimerSignalStatus> {
  return isNative() && isAndroid() ? requestExactAlarms() : 'unsupported'
}

/**
 * Scheduling and cancelling use the same path, so the timer ID alone selects the signal.
 */
const pathOf = (timerId: string): Path => pathTo`notifications/rest-timers/${timerId}`

/** Whether the service no longer has the device's push registration, or has it for another person. */
const isForgotten = (error: unknown): boolean =>
  error instanceof ApiError && (error.status === 403 || error.status === 404)

/** Asks the service to send a push at the end of the rest. Rejects if the service can't be reached. */
export async function scheduleRestTimerSignal(
  target: RestTimerSignalTarget,
): Promise<RestTimerSignalStatus> {
  if (isNative()) return scheduleLocalSignal(target)
  const { ownerId, timerId, revision, endAt, returnPath } = target
  const pushRegistrationId = getStoredPushRegistrationId(ownerId)
  // No request is made without a registration, and the promise resolves with the current push
  // status instead of rejecting.
  if (!pushRegistrationId) return checkRestTimerSignalStatus(ownerId)
  const secondsLeft = Math.ceil((endAt - Date.now()) / 1000)
  // For an end that has passed, say with -3 seconds left, the duration is raised to
  // REST_LIMITS.min, while `endsOnUtc` keeps the real end.
  const signal = {
    pushRegistrationId,
    endsOnUtc: new Date(endAt).toISOString(),
    returnPath,
    requestedDurationSeconds: Math.max(REST_LIMITS.min, secondsLeft),
    revision,
  }
  try {
    await readVoid(apiClient.put(pathOf(timerId), { json: signal }))
  } catch (error) {
    if (isForgotten(error)) {
      // A new registration renews the signal.
      keepDeviceRegistered(ownerId).catch((failure: unknown) =>
        console.warn('[rest-timer] push registration failed:', failure),
      )
    }
    // Rethrown in every case, without waiting for the registration above, so that the caller knows
    // this request has failed.
    throw error
  }
  return checkRestTimerSignalStatus(ownerId)
}

/** Sends a cancellation to the service. False without a push registration, which the request needs. */
async function send(cancellation: RestTimerCancellation): Promise<boolean> {
  const { ownerId, timerId, revision } = cancellation
  // The ID stored with the cancellation goes first, since the device may have another registration
  // by the time of a retry.
  const pushRegistrationId = cancellation.pushRegistrationId ?? getStoredPushRegistrationId(ownerId)
  if (!pushRegistrationId) return false
  const searchParams = { revision, pushRegistrationId }
  try {
    await readVoid(apiClient.delete(pathOf(timerId), { searchParams }))
  } catch (error) {
    if (!isForgotten(error)) throw error // an unknown device gets no push anyway
  }
  // Reached after success and after a 403 or 404. Other errors leave the entry pending for the
  // next retry.
  removeCancellation(cancellation)
  return true
}

async function cancelPush(timer: RestTimerIdentity): Promise<boolean> {
  const { ownerId, timerId, revision } = timer
  const pushRegistrationId = getStoredPushRegistrationId(ownerId) ?? undefined
  const cancellation = { ownerId, timerId, revision, pushRegistrationId, cancelledAt: Date.now() }
  // Stored before the first `await`, so the entry exists even if a later step fails.
  addCancellation(cancellation)
  await writeRestTimerSuppression(timer)
  return send(cancellation)
}

/** Cancels the push for the end of the rest. False if that has to be repeated later. */
export async function cancelRestTimerSignal(timer: RestTimerIdentity): Promise<boolean> {
  try {
    // The `await` is needed: without it, a rejection of `cancelPush` would bypass the `catch`
    // below.
    if (!isNative()) return await cancelPush(timer)
    await cancelLocalSignal(timer.timerId)
    return true
  } catch (error) {
    console.warn('[rest-timer] background cancellation queued for retry:', error)
    return false
  }
}

/** True if a request has failed. */
export async function retryPendingRestTimerCancellations(ownerId: string): Promise<boolean> {
  // False here means that nothing was tried, so nothing has failed.
  if (isNative() || isConnectivityImpaired()) return false
  try {
    // Sent one after the other; the first error ends the loop, and the entry concerned stays
    // pending.
    for (const cancellation of pendingCancellations(ownerId)) {
      if (!(await send(cancellation))) break
    }
    return false
  } catch (error) {
    console.warn('[rest-timer] pending cancellation retry failed:', error)
    return true
  }
}
