import type { WorkoutSet } from '@/domain/workout'

const FIGURES = [
  'weight',
  'reps',
  'rpe',
  'rir',
  'durationSeconds',
  'avgHr',
  'maxHr',
  'distanceMeters',
  'holdSeconds',
  'difficulty',
] as const
export type Figure = (typeof FIGURES)[number]

/** A set in the card of its exercise. */
export interface EnteredSet extends WorkoutSet {
  /** The values are prefilled and not changed by the athlete yet. */
  standsReady?: boolean
  /** The figures that are the athlete's own. Missing: none of a set that stands ready, else all. */
  typed?: readonly Figure[]
  /** Only sets of intro workouts have one. */
  id?: string
}

export const isUntouched = ({ standsReady, typed }: EnteredSet): boolean =>
  standsReady === true && typed === undefined

export const hasFigures = (set: WorkoutSet): boolean => FIGURES.some((figure) => set[figure])

/** Whether anything stands in the set that the athlete has typed, copied or kept on purpose. */
export const isTyped = (set: EnteredSet): boolean =>
  !isUntouched(set) && (set.typed ?? FIGURES).some((figure) => set[figure])

/** The set with the values of its fields after one of them was typed into. */
export function typeInto(set: EnteredSet, entry: Partial<WorkoutSet>): EnteredSet {
  const next = { ...set, ...entry, standsReady: undefined }
  const changed = FIGURES.filter((figure) => (next[figure] || null) !== (set[figure] || null))
  const isAllTyped = !set.standsReady && set.typed === undefined
  // Without a change the same value was typed again, which confirms the set.
  if (isAllTyped || changed.length === 0) return { ...next, typed: undefined }
  return { ...next, typed: [...new Set([...(set.typed ?? []), ...changed])] }
}

/** A set that the athlete has chosen to keep counts with all of its values. */
export const keepOnPurpose = (set: EnteredSet): EnteredSet => ({ ...set, typed: FIGURES })
