import type { WorkoutResult } from '@/domain/workout'

/** A workout is recorded when each of its exercises has a result, be it that it was skipped. */
export const isDayRecorded = (
  exercises: readonly { id: string }[],
  results: readonly Pick<WorkoutResult, 'exerciseEntryId' | 'recordedDate'>[],
  date: string,
): boolean => {
  const recorded = results.filter(({ recordedDate }) => recordedDate === date)
  const entryIds = new Set(recorded.map(({ exerciseEntryId }) => exerciseEntryId))
  return exercises.length > 0 && exercises.every(({ id }) => entryIds.has(id))
}
