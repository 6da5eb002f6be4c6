import { addDaysToDate, type LocalDate } from '@/core/dates'
import type { TodayWorkout } from '@/domain/clientHome'

import { mondayOf, type HomeSummary } from './earlierDay'

interface Recorded {
  /** Today's workout. */
  workout: TodayWorkout | undefined
  trainedDates: ReadonlySet<LocalDate>
}

/** Adds results that exist only on this device to the service's summary of the day. */
export function withRecorded(
  summary: HomeSummary,
  { workout, trainedDates }: Recorded,
  today: LocalDate,
): HomeSummary {
  const { todayWorkout: told, workoutStreak, weekWorkouts } = summary
  // The service may know that the workout is complete from results of another device.
  const isToldWhole = told?.dayId === workout?.dayId && told?.alreadyRecordedToday
  const monday = mondayOf(today)
  const marks = weekWorkouts.map(
    (mark, weekday) => trainedDates.has(addDaysToDate(monday, weekday)) || mark,
  )
  const newMarks = marks.filter((mark, weekday) => mark !== weekWorkouts[weekday])
  return {
    ...summary,
    todayWorkout: isToldWhole ? told : (workout ?? told),
    workoutStreak: workoutStreak + newMarks.length,
    weekWorkouts: marks,
  }
}
