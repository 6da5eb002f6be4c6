import type { CalendarDay, LocalDate } from '@/core/dates'
import type { WorkoutResult } from '@/domain/workout'

import { isDayRecorded } from './dayRecorded'

/**
 * The date under which a training day is recorded now. One that midnight has overtaken goes on with its
 * own until it is finished, whoever has begun it on whatever device.
 */
export function findWorkoutDate(
  exercises: readonly { id: string }[],
  results: readonly Pick<WorkoutResult, 'exerciseEntryId' | 'recordedDate'>[],
  { today, evening }: CalendarDay,
  /** Where this device knows that it has begun. */
  begunDate?: LocalDate,
): LocalDate {
  const hasBegunOn = (date: LocalDate) => results.some(({ recordedDate }) => recordedDate === date)
  const isUnfinished = (date: LocalDate) => !isDayRecorded(exercises, results, date)
  if (begunDate && isUnfinished(begunDate)) return begunDate
  const goesOn = evening && hasBegunOn(evening) && isUnfinished(evening) && !hasBegunOn(today)
  return goesOn ? evening : today
}
