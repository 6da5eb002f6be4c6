import { vibrate } from '@/ui/vibrate'

import { inFrontSince, isInFront } from './inFront'
import type { RestTimerRecord } from './records'
import { settings } from './settings'
import { withdrawSignal } from './signalSync'
import { playSound } from './sound'
import { changeTimer, refreshTimer, timer } from './store'
import { complete, isForgotten, latenessOf } from './transitions'

/** Milliseconds after which pages stay silent, since the background signal has announced the end already. */
const PATIENCE = 1500
/** Browsers mute tabs without a user gesture, so these wait for an audible tab to announce the end. */
const COURTESY = 500

let tick: ReturnType<typeof setTimeout> | undefined
let isEnding = false

/** Only a tab that was visible when the rest ended announces it; otherwise the background signal does. */
function mayTell(ended: RestTimerRecord): boolean {
  const lateness = latenessOf(ended)
  const wasSeen = inFrontSince.value !== null && inFrontSince.value <= Date.now() - lateness
  const isAudible = navigator.userActivation?.hasBeenActive !== false || lateness >= COURTESY
  return wasSeen && isAudible && lateness >= 0 && lateness <= PATIENCE
}

/** `changeTimer` runs in one tab at a time, so that only the first one announces the end. */
async function endTimer(mayTell: (ended: RestTimerRecord) => boolean): Promise<void> {
  let isOwn = false
  const change = await changeTimer((stored) => {
    if (!stored || latenessOf(stored) < 0 || stored.completionDelivered) return undefined
    isOwn = mayTell(stored)
    return isOwn || stored.status === 'running' ? complete(stored, isOwn) : undefined
  })
  if (!isOwn) return
  vibrate(250)
  if (settings.value.soundEnabled) void playSound()
  void withdrawSignal(change?.before)
}

/** For the push that announces the end; true if a page has done so already. */
export async function tellPushedEnd(timerId: unknown, revision?: number): Promise<boolean> {
  const isMeant = (ended: RestTimerRecord): boolean =>
    ended.timerId === timerId && (revision === undefined || ended.revision === revision)
  await endTimer((ended) => isInFront.value && isMeant(ended))
  return timer.value !== null && isMeant(timer.value) && timer.value.completionDelivered
}

export async function checkClock(): Promise<void> {
  refreshTimer()
  const seen = timer.value
  if (!seen || isEnding) return
  const isOver = latenessOf(seen) >= 0 && seen.status === 'running'
  const isUntold = latenessOf(seen) >= 0 && !seen.completionDelivered
  isEnding = true
  try {
    if (isForgotten(seen)) {
      await changeTimer((stored) => (stored && isForgotten(stored) ? null : undefined))
    } else if (isOver || (isUntold && mayTell(seen))) {
      await endTimer(mayTell)
    }
  } finally {
    isEnding = false
  }
}

/** Milliseconds until the shown time changes, to save power. */
function findPause(current: RestTimerRecord): number | null {
  const lateness = latenessOf(current)
  if (current.status === 'running') return lateness < 0 ? 1 + ((-lateness - 1) % 1000) : 1000
  const isUntold = current.status === 'completed' && !current.completionDelivered
  return isUntold && lateness <= PATIENCE ? COURTESY : null
}

export function scheduleTick(): void {
  clearTimeout(tick)
  const pause = timer.value && findPause(timer.value)
  if (pause !== null) tick = setTimeout(() => void checkClock().finally(scheduleTick), pause)
}
