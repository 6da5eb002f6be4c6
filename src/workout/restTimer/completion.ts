import { inFrontSince, isInFront } from './inFront'
import type { RestTimerRecord } from './records'
import { settings } from './settings'
import { withdrawSignal } from './signalSync'
import { playSound, vibrate } from './sound'
import { changeTimer, refreshTimer, timer } from './store'
import { complete } from './transitions'

const TICK = 250
/** Later the signal has told people already. */
const PATIENCE = 1500
/** A tab that nobody has touched stays mute: it leaves the end to those that can be heard. */
const COURTESY = 500
/** A computer that slept for so long belongs to another day. */
const MEMORY = 4 * 60 * 60 * 1000

let ticking: ReturnType<typeof setInterval> | undefined
let isEnding = false

const latenessOf = ({ status, endAt }: RestTimerRecord): number =>
  status === 'paused' || endAt === null ? -Infinity : Date.now() - endAt

/** Who saw the end come hears of it here; for all others there is the signal. */
function mayTell(ended: RestTimerRecord): boolean {
  const lateness = latenessOf(ended)
  const wasSeen = inFrontSince.value !== null && inFrontSince.value <= Date.now() - lateness
  const isAudible = navigator.userActivation?.hasBeenActive !== false || lateness >= COURTESY
  return wasSeen && isAudible && lateness >= 0 && lateness <= PATIENCE
}

/** Of all tabs, the one that answers true has told people. */
async function endTimer(isTold: (ended: RestTimerRecord) => boolean): Promise<boolean> {
  let isOwn = false
  const change = await changeTimer((stored) => {
    if (!stored || latenessOf(stored) < 0 || stored.completionDelivered) return undefined
    isOwn = isTold(stored)
    return isOwn || stored.status === 'running' ? complete(stored, isOwn) : undefined
  })
  if (!isOwn) return false
  vibrate()
  if (settings.value.soundEnabled) void playSound()
  void withdrawSignal(change?.before)
  return true
}

/** A push says that the rest is over: the tab in front tells it, if none has done so yet. */
export const tellPushedEnd = (timerId: unknown, revision?: number): Promise<boolean> =>
  endTimer(
    (ended) =>
      isInFront.value &&
      ended.timerId === timerId &&
      (revision === undefined || ended.revision === revision),
  )

export async function checkClock(): Promise<void> {
  refreshTimer()
  const seen = timer.value
  if (!seen || isEnding || latenessOf(seen) < 0) return
  isEnding = true
  try {
    if (latenessOf(seen) > MEMORY) {
      await changeTimer((stored) => (stored && latenessOf(stored) > MEMORY ? null : undefined))
    } else if (seen.status === 'running' || (!seen.completionDelivered && mayTell(seen))) {
      await endTimer(mayTell)
    }
  } finally {
    isEnding = false
  }
}

/** Ticks while there is something to count or to tell. */
export function updateTicking(): void {
  const current = timer.value
  const isUntold = current?.status === 'completed' && !current.completionDelivered
  const isNeeded = current?.status === 'running' || (isUntold && latenessOf(current) <= PATIENCE)
  if (isNeeded) ticking ??= setInterval(() => void checkClock().finally(updateTicking), TICK)
  else {
    clearInterval(ticking)
    ticking = undefined
  }
}
