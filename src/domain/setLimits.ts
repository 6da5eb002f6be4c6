/*
 * Holds the range allowed for each figure of a set, together with the Russian text that states it.
 * Bounds and texts are separate literals, so a new bound needs a new text as well.
 */
import type { FigureLimits } from './figureLimits'

/** The same for planned and for recorded sets. */
export const SET_LIMITS = {
  weight: { min: 0, max: 1000, text: 'От 0 до 1000 кг' },
  reps: { min: 1, max: 1000, isWhole: true, text: 'От 1 до 1000' },
  rpe: { min: 1, max: 10, text: 'От 1 до 10' },
  rir: { min: 0, max: 5, text: 'От 0 до 5' },
  /** Seconds. */
  time: { min: 0, max: 86_400, isWhole: true, text: 'Не больше суток' },
  /** Metres. */
  distance: { min: 0, max: 1_000_000, isWhole: true, text: 'Не больше 1000 км' },
  heartRate: { min: 30, max: 250, isWhole: true, text: 'От 30 до 250' },
} as const satisfies Record<string, FigureLimits>

export const MOST_SETS = 20
