import type { WorkoutSet } from '@/domain/workout'

/** A set with nothing in it but what a test is about. */
export const createSet = (changes: Partial<WorkoutSet> = {}): WorkoutSet => ({
  setNumber: 1,
  weight: null,
  reps: null,
  rpe: null,
  rir: null,
  durationSeconds: null,
  avgHr: null,
  maxHr: null,
  distanceMeters: null,
  holdSeconds: null,
  difficulty: null,
  ...changes,
})
