import type { WorkoutResult } from '@/domain/workout'

/** A workout counts as recorded when every exercise has a result, "skipped" included. */
export const isDayRecorded = (
  exercises: readonly { id: string }[],
  results: readonly Pick<WorkoutResult, 'exerciseEntryId' | 'recordedDate'>[],
  date: string,
): boolean => {
  const recorded = results.filter(({ recordedDate }) => recordedDate === date)
  const entryIds = new Set(recorded.map(({ exerciseEntryId }) => exerciseEntryId))
  return exercises.length > 0 && exercises.every(({ id }) => entryIds.has(id))
}
