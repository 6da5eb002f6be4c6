/*
 * Joins the shared timer, the settings and the background signal in one object that every caller
 * of the composable receives. Values for display are computed from `timer` and `now`, so they
 * follow each change of either. Actions hand a transition to `changeTimer`; its result is empty
 * when nothing is to follow, and otherwise holds the state before the change. They then bring the
 * signal in line, withdrawing what belonged to the earlier state and arranging what the new one
 * needs. The refs live at module level, so the panel, the hint and the page's workout are shared
 * as well.
 */
import { computed, readonly, ref, watch, type ComputedRef, type Ref } from 'vue'

import { formatClock } from '@/core/format'

import { initialize } from './lifecycle'
import { isRestTimerWanted } from './presence'
import { changeTimerSettings, settings } from './settings'
import {
  checkRestTimerSignalStatus,
  enableRestTimerSignal,
  requestExactRestTimerSignal,
  writeRestTimerSuppression,
} from './signal'
import { arrangeSignal, signalStatus, withdrawSignal } from './signalSync'
import { prepareSound } from './sound'
import { changeTimer, now, ownerId, timer } from './store'
import { adjust, countSecondsLeft, pause, resume, start } from './transitions'
import type { RestTimerContext, RestTimerSignalStatus, RestTimerStatus } from './types'

export { cancelRestTimerOnLogout } from './lifecycle'

/** An account has a single rest timer, which all tabs show and control. */
export interface RestTimer {
  status: Readonly<Ref<RestTimerStatus>>
  /**
   * Null while there is no timer.
   */
  timerId: Readonly<Ref<string | null>>
  isActive: ComputedRef<boolean>
  isRunning: ComputedRef<boolean>
  isPaused: ComputedRef<boolean>
  isCompleted: ComputedRef<boolean>
  totalSeconds: Readonly<Ref<number>>
  remainingSeconds: Readonly<Ref<number>>
  endAt: Readonly<Ref<number | null>>
  /**
   * The timer's own workout, or the current page's while there is no timer.
   */
  context: Readonly<Ref<RestTimerContext>>
  /** The passed part of the rest in percent. */
  progress: ComputedRef<number>
  displayTime: ComputedRef<string>
  /** Whether the panel is open. */
  expanded: Ref<boolean>
  signalStatus: Readonly<Ref<RestTimerSignalStatus>>
  showSignalHint: Readonly<Ref<boolean>>
  soundEnabled: ComputedRef<boolean>
  wakeLockEnabled: ComputedRef<boolean>

  initialize: (scopeId: string | null) => Promise<void>
  setWorkoutContext: (context: RestTimerContext) => void
  startTimer: (seconds: number, contextOverride?: Partial<RestTimerContext>) => Promise<void>
  pauseTimer: () => Promise<void>
  resumeTimer: () => Promise<void>
  adjustTimer: (deltaSeconds: number) => Promise<void>
  skipTimer: () => Promise<void>
  cancelTimer: () => Promise<void>
  addAfterCompletion: () => Promise<void>
  dismissCompleted: () => Promise<void>
  enableSignal: (subscribe: () => Promise<boolean>) => Promise<void>
  requestExactSignal: () => Promise<void>
  dismissSignalHint: () => void
  setSoundEnabled: (isOn: boolean) => void
  setWakeLockEnabled: (isOn: boolean) => void
}

/**
 * Seconds of the new rest that can follow a completed one.
 */
const BONUS = 30

const pageContext = ref<RestTimerContext>({ workoutScope: '', returnPath: '' })
const expanded = ref(false)
const showSignalHint = ref(false)

const status = computed<RestTimerStatus>(() => timer.value?.status ?? 'idle')
const totalSeconds = computed(() => timer.value?.totalSeconds ?? 0)
const remainingSeconds = computed(() => countSecondsLeft(timer.value, now.value))
/**
 * A timer keeps the workout it was started with, so opening another workout's page doesn't change
 * where it leads back to.
 */
const context = computed<RestTimerContext>(() => {
  if (!timer.value) return pageContext.value
  const { workoutScope, returnPath, label } = timer.value
  return { workoutScope, returnPath, label }
})

// A completed timer is not idle, so the panel stays open at the end of a rest and closes only once
// the timer is gone.
watch(status, (status) => {
  if (status !== 'idle') return
  expanded.value = false
  showSignalHint.value = false
})

/** Offers the background signal if it is off, since a hidden page can't announce the end. */
async function offerSignal(): Promise<void> {
  // The timer may be replaced or removed during the check, and then the answer is dropped. The id
  // is compared, not the object, because a pause or an adjustment yields a new revision of the
  // same timer.
  const started = timer.value
  const answer = await checkRestTimerSignalStatus(ownerId.value)
  if (timer.value?.timerId !== started?.timerId || !started?.returnPath) return
  signalStatus.value = answer
  // The other answers, such as 'unsupported' or 'schedule-failed', are stored but raise no hint.
  const isMissing = answer === 'idle' || answer === 'permission-denied'
  showSignalHint.value = isMissing && !settings.value.signalHintDismissed
}

/**
 * Called before the first `await` of an action, while the user's click still counts: browsers tie
 * the permission to play sound to a gesture.
 */
const makeSound = (): void => {
  if (settings.value.soundEnabled) void prepareSound()
}

async function startTimer(seconds: number, override?: Partial<RestTimerContext>): Promise<void> {
  makeSound()
  // On a page without a workout, a new rest takes over the context of the timer it replaces. This
  // is read before the change, and the fields of `override` win one by one.
  const origin = pageContext.value.returnPath ? pageContext.value : context.value
  const change = await changeTimer((_, hand) => start(seconds, { ...origin, ...override }, hand))
  if (!change) return
  await Promise.all([withdrawSignal(change.before), offerSignal(), arrangeSignal()])
}

async function pauseTimer(): Promise<void> {
  const change = await changeTimer(pause)
  await withdrawSignal(change?.before)
}

async function resumeTimer(): Promise<void> {
  makeSound()
  if (await changeTimer(resume)) await arrangeSignal()
}

/**
 * Only a timer that was running has a signal to move; a paused one gets its signal in
 * `resumeTimer`. The earlier state is suppressed before the new end is arranged.
 */
async function adjustTimer(deltaSeconds: number): Promise<void> {
  const change = await changeTimer((stored, hand) => adjust(stored, deltaSeconds, hand))
  if (change?.before?.status !== 'running') return
  await writeRestTimerSuppression(change.before)
  await arrangeSignal()
}

async function skipTimer(): Promise<void> {
  const change = await changeTimer(() => null)
  await withdrawSignal(change?.before)
}

/**
 * Starts a new timer instead of extending the old one, so the total becomes 30 and progress begins
 * at 0 again.
 */
async function addAfterCompletion(): Promise<void> {
  if (status.value === 'completed') await startTimer(BONUS)
}

/**
 * The status is tested on the stored timer within the change, so a rest that has been started anew
 * in the meantime stays.
 */
async function dismissCompleted(): Promise<void> {
  const change = await changeTimer((stored) => (stored?.status === 'completed' ? null : undefined))
  await withdrawSignal(change?.before)
}

function dismissSignalHint(): void {
  changeTimerSettings({ signalHintDismissed: true })
  showSignalHint.value = false
}

const restTimer: RestTimer = {
  status,
  timerId: computed(() => timer.value?.timerId ?? null),
  isActive: computed(() => timer.value !== null),
  isRunning: computed(() => status.value === 'running'),
  isPaused: computed(() => status.value === 'paused'),
  isCompleted: computed(() => status.value === 'completed'),
  totalSeconds,
  remainingSeconds,
  endAt: computed(() => timer.value?.endAt ?? null),
  context,
  progress: computed(() => {
    // With 90 seconds in total and 60 left, this gives 33.3. Without a timer the total is 0, and
    // the check avoids dividing by it.
    const total = totalSeconds.value
    return total > 0 ? ((total - remainingSeconds.value) / total) * 100 : 0
  }),
  displayTime: computed(() => formatClock(remainingSeconds.value)),
  expanded,
  signalStatus: readonly(signalStatus),
  showSignalHint: readonly(showSignalHint),
  soundEnabled: computed(() => settings.value.soundEnabled),
  wakeLockEnabled: computed(() => settings.value.wakeLockEnabled),

  initialize,
  // The copy keeps later changes to the caller's object out of the shared context.
  setWorkoutContext: (context) => (pageContext.value = { ...context }),
  startTimer,
  pauseTimer,
  resumeTimer,
  adjustTimer,
  skipTimer,
  cancelTimer: skipTimer,
  addAfterCompletion,
  dismissCompleted,
  // The hint is dismissed first and stays so whatever the user answers.
  async enableSignal(subscribe) {
    dismissSignalHint()
    signalStatus.value = await enableRestTimerSignal(ownerId.value, subscribe)
    await arrangeSignal(true)
  },
  async requestExactSignal() {
    signalStatus.value = await requestExactRestTimerSignal()
  },
  dismissSignalHint,
  setSoundEnabled: (soundEnabled) => changeTimerSettings({ soundEnabled }),
  setWakeLockEnabled: (wakeLockEnabled) => changeTimerSettings({ wakeLockEnabled }),
}

/** Using the timer makes the application load its overlay, too. */
export function useRestTimer(): RestTimer {
  isRestTimerWanted.value = true
  return restTimer
}
