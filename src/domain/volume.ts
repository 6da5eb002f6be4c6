import type { WorkoutSet } from './workout'

/** The weight lifted in all repetitions together, in whole kilograms. */
export function sumVolume(sets: readonly Pick<WorkoutSet, 'weight' | 'reps'>[]): number {
  return Math.round(sets.reduce((sum, { weight, reps }) => sum + (weight ?? 0) * (reps ?? 0), 0))
}
