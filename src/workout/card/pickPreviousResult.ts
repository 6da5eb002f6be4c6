import type { WorkoutResult } from '@/domain/workout'

interface Criteria {
  exerciseEntryId: string
  /** What the program prescribes. */
  originalExerciseId: string | undefined
  /** What is done instead. */
  targetExerciseId?: string | null
  /** The day of the workout that is being recorded. */
  beforeDate: string
}

const isLater = (a: WorkoutResult, b: WorkoutResult): boolean => {
  if (a.recordedDate !== b.recordedDate) return a.recordedDate > b.recordedDate
  if (a.createdOnUtc !== b.createdOnUtc) return a.createdOnUtc > b.createdOnUtc
  return a.id > b.id
}

/** What was done the last time with an exercise, as far as the results at hand tell. */
export function pickPreviousResult(
  results: readonly WorkoutResult[] | null | undefined,
  { exerciseEntryId, originalExerciseId, targetExerciseId, beforeDate }: Criteria,
): WorkoutResult | null {
  const exerciseId = targetExerciseId ?? originalExerciseId
  return (results ?? [])
    .filter(
      (result) =>
        result.exerciseEntryId === exerciseEntryId &&
        result.recordedDate < beforeDate &&
        result.status !== 'Skipped' &&
        (result.performedExercise?.exerciseId ?? originalExerciseId) === exerciseId,
    )
    .reduce<WorkoutResult | null>(
      (latest, result) => (latest && isLater(latest, result) ? latest : result),
      null,
    )
}
