/*
 * Computes the next state of a timer record without storing it. The functions return a new record,
 * or undefined where the action doesn't apply, which `changeTimer` takes as no change. A running
 * timer is described by `endAt`, a paused one by `pausedRemainingSeconds`. Setting a new end takes
 * a fresh revision and wishes for a signal, while pausing and completing keep the revision and
 * drop the wish.
 */
import type { RestTimerRecord } from './records'
import type { Hand } from './store'
import { tabId } from './store'
import type { RestTimerContext } from './types'

export const MIN_SECONDS = 5
export const MAX_SECONDS = 3600

/** After this time, a paused or ended timer is removed. */
const MEMORY = 4 * 60 * 60 * 1000

const clamp = (seconds: number): number => Math.min(Math.max(seconds, MIN_SECONDS), MAX_SECONDS)

const noWish = { signalSyncPending: false, signalSyncToken: null, signalSyncNeedsRevision: false }

/**
 * Counts within this page; together with `tabId` it makes each token different.
 */
let wishes = 0

/** Marks that the background signal must still be scheduled for the new end; any tab may do it. */
export const wishForSignal = () => ({
  signalSyncPending: true,
  signalSyncToken: `${tabId}:${(wishes += 1)}`,
  signalSyncNeedsRevision: false,
})

export const clearSignalWish = (timer: RestTimerRecord): RestTimerRecord => ({
  ...timer,
  ...noWish,
})

/** Milliseconds since the end; negative before it. */
export const latenessOf = ({ endAt }: RestTimerRecord): number =>
  endAt === null ? -Infinity : Date.now() - endAt

/** Whether the timer was paused or has ended hours ago, e.g. because the device slept. */
export const isForgotten = ({ pausedAt, endAt }: RestTimerRecord): boolean =>
  Date.now() - (pausedAt ?? endAt ?? Infinity) > MEMORY

/** Computed from the clock, not counted: pages are throttled in the background, and devices sleep. */
export function countSecondsLeft(timer: RestTimerRecord | null, now: number): number {
  // At least 1, so that a paused timer never counts as ended.
  if (timer?.status === 'paused') return Math.max(1, timer.pausedRemainingSeconds ?? 1)
  if (timer?.status !== 'running' || timer.endAt === null) return 0
  // Rounded up: 400 ms left still give 1, and 0 appears only once the end is reached.
  const left = Math.ceil((timer.endAt - now) / 1000)
  // The upper limit matters when the device's clock is set back.
  return Math.min(Math.max(left, 0), timer.totalSeconds)
}

const runFor = (seconds: number, revision: number) => ({
  status: 'running' as const,
  endAt: Date.now() + seconds * 1000,
  pausedRemainingSeconds: null,
  pausedAt: undefined,
  completionNotified: false,
  completionDelivered: false,
  revision,
  ...wishForSignal(),
})

export function start(
  seconds: number,
  { workoutScope, returnPath, label }: RestTimerContext,
  { ownerId, ownerEpoch, allocateRevision }: Hand,
): RestTimerRecord {
  const totalSeconds = clamp(Math.round(seconds))
  return {
    version: 5,
    timerId: crypto.randomUUID(),
    ownerId,
    ownerEpoch,
    totalSeconds,
    workoutScope,
    returnPath,
    label,
    ...runFor(totalSeconds, allocateRevision()),
  }
}

export function pause(timer: RestTimerRecord | null): RestTimerRecord | undefined {
  const left = countSecondsLeft(timer, Date.now())
  // With 0 left the rest is over, and pausing must not undo its end.
  if (timer?.status !== 'running' || left === 0) return undefined
  return {
    ...timer,
    ...noWish,
    status: 'paused',
    endAt: null,
    pausedRemainingSeconds: left,
    pausedAt: Date.now(),
  }
}

export function resume(timer: RestTimerRecord | null, hand: Hand): RestTimerRecord | undefined {
  if (timer?.status !== 'paused') return undefined
  // Not clamped, so a timer paused with 3 seconds left resumes with 3.
  return { ...timer, ...runFor(countSecondsLeft(timer, Date.now()), hand.allocateRevision()) }
}

export function adjust(
  timer: RestTimerRecord | null,
  delta: number,
  hand: Hand,
): RestTimerRecord | undefined {
  const left = countSecondsLeft(timer, Date.now())
  // Clamping would turn a reduction into an extension here: 3 seconds minus 15 would become 5.
  if (!timer || left === 0 || (delta < 0 && left <= MIN_SECONDS)) return undefined
  const seconds = clamp(left + delta)
  if (seconds === left) return undefined
  // The total moves by the same amount: with 40 of 90 seconds left, adding 15 gives 55 of 105.
  const total = Math.min(timer.totalSeconds + seconds - left, MAX_SECONDS)
  return {
    ...timer,
    totalSeconds: Math.max(seconds, total),
    ...(timer.status === 'paused'
      ? { pausedRemainingSeconds: seconds }
      : runFor(seconds, hand.allocateRevision())),
  }
}

/**
 * `endAt` is kept, so `isForgotten` can still tell the age.
 */
export const complete = (timer: RestTimerRecord, isDelivered: boolean): RestTimerRecord => ({
  ...timer,
  ...noWish,
  status: 'completed',
  completionNotified: true,
  completionDelivered: isDelivered,
})
