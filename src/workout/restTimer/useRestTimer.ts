/*
 * Sets out what components can read from the rest timer and ask of it, and returns a timer at rest
 * that fulfils this contract. Its values are fixed at idle and zero, and its actions leave them as
 * they are, so a component can bind and call everything without checking first whether a timer
 * exists.
 */
import { computed, ref, type ComputedRef, type Ref } from 'vue'

import type { RestTimerContext, RestTimerSignalStatus, RestTimerStatus } from './types'

/** The one rest timer of the account: every tab shows and steers the same. */
export interface RestTimer {
  /**
   * Read-only by type, so callers are meant to go through the actions below. `expanded` is the
   * exception: a plain ref that a component can bind and set directly.
   */
  status: Readonly<Ref<RestTimerStatus>>
  timerId: Readonly<Ref<string | null>>
  isActive: ComputedRef<boolean>
  isRunning: ComputedRef<boolean>
  isPaused: ComputedRef<boolean>
  isCompleted: ComputedRef<boolean>
  totalSeconds: Readonly<Ref<number>>
  remainingSeconds: Readonly<Ref<number>>
  endAt: Readonly<Ref<number | null>>
  context: Readonly<Ref<RestTimerContext>>
  /** Percents. */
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
  /**
   * The override is partial, so a caller can name just the context fields that differ.
   */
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
 * Resolves at once, so awaiting it neither blocks nor fails. It fits the actions with parameters
 * too, since TypeScript accepts a function that takes fewer.
 */
const nothing = async (): Promise<void> => {}

/**
 * Builds new refs on each call: a panel opened through one caller's `expanded` stays closed for
 * another. The values agree with each other: idle, no id, no end and all four state flags false.
 */
export function useRestTimer(): RestTimer {
  return {
    status: ref('idle'),
    timerId: ref(null),
    isActive: computed(() => false),
    isRunning: computed(() => false),
    isPaused: computed(() => false),
    isCompleted: computed(() => false),
    totalSeconds: ref(0),
    remainingSeconds: ref(0),
    endAt: ref(null),
    context: ref({ workoutScope: '', returnPath: '' }),
    progress: computed(() => 0),
    displayTime: computed(() => '0:00'),
    expanded: ref(false),
    signalStatus: ref('idle'),
    showSignalHint: ref(false),
    soundEnabled: computed(() => true),
    wakeLockEnabled: computed(() => true),
    initialize: nothing,
    // Returns nothing rather than a promise, like the other setters and `dismissSignalHint`, so
    // callers have nothing to await.
    setWorkoutContext: () => {},
    startTimer: nothing,
    pauseTimer: nothing,
    resumeTimer: nothing,
    adjustTimer: nothing,
    skipTimer: nothing,
    cancelTimer: nothing,
    addAfterCompletion: nothing,
    dismissCompleted: nothing,
    enableSignal: nothing,
    requestExactSignal: nothing,
    dismissSignalHint: () => {},
    setSoundEnabled: () => {},
    setWakeLockEnabled: () => {},
  }
}
