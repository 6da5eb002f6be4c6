import type { LocalDate } from '@/core/dates'
import type { RecordedToday } from '@/workout/recordedToday'

import { findWeekday, type HomeSummary } from './earlierDay'

/** The day as the service will tell it, once it has what waits on this device. */
export function withRecorded(
  summary: HomeSummary,
  { workout: todayWorkout, isTrained }: RecordedToday,
  today: LocalDate,
): HomeSummary {
  const { workoutStreak, weekWorkouts } = summary
  const weekday = findWeekday(today)
  if (!isTrained || weekWorkouts[weekday]) return { ...summary, todayWorkout }
  return {
    ...summary,
    todayWorkout,
    workoutStreak: workoutStreak + 1,
    weekWorkouts: weekWorkouts.with(weekday, true),
  }
}
