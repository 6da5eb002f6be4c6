import type { CalendarDay, LocalDate } from '@/core/dates'
import type { WorkoutResult } from '@/domain/workout'

import { isDayRecorded } from './dayRecorded'

/**
 * The date under which a training day is recorded now. A workout begun before midnight keeps its date
 * until it is finished, also when it was begun on another device or by the other person.
 */
export function findWorkoutDate(
  exercises: readonly { id: string }[],
  results: readonly Pick<WorkoutResult, 'exerciseEntryId' | 'recordedDate'>[],
  { today, evening }: CalendarDay,
  /** The date of a workout under way, from a draft on this device. */
  begunDate?: LocalDate,
): LocalDate {
  const hasBegunOn = (date: LocalDate) => results.some(({ recordedDate }) => recordedDate === date)
  const isUnfinished = (date: LocalDate) => !isDayRecorded(exercises, results, date)
  if (begunDate && isUnfinished(begunDate)) return begunDate
  const goesOn = evening && hasBegunOn(evening) && isUnfinished(evening) && !hasBegunOn(today)
  return goesOn ? evening : today
}
