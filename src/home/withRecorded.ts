import type { LocalDate } from '@/core/dates'
import type { RecordedToday } from '@/workout/recordedToday'

import { findWeekday, type HomeSummary } from './earlierDay'

/** The day as the service will tell it, once it has told of all that this device knows. */
export function withRecorded(
  summary: HomeSummary,
  { workout, isTrained }: RecordedToday,
  today: LocalDate,
): HomeSummary {
  const { todayWorkout: told, workoutStreak, weekWorkouts } = summary
  // The rest may have been recorded on another device.
  const isWhole = told?.dayId === workout.dayId && told.alreadyRecordedToday
  const todayWorkout = isWhole ? told : workout
  const weekday = findWeekday(today)
  if (!isTrained || weekWorkouts[weekday]) return { ...summary, todayWorkout }
  return {
    ...summary,
    todayWorkout,
    workoutStreak: workoutStreak + 1,
    weekWorkouts: weekWorkouts.with(weekday, true),
  }
}
