import { addDaysToDate, type LocalDate } from '@/core/dates'
import type { TodayWorkout } from '@/domain/clientHome'

import { mondayOf, type HomeSummary } from './earlierDay'

interface Recorded {
  /** Of today. */
  workout: TodayWorkout | undefined
  trainedDates: ReadonlySet<LocalDate>
}

/** The day as the service will tell it, once it has told of all that this device knows. */
export function withRecorded(
  summary: HomeSummary,
  { workout, trainedDates }: Recorded,
  today: LocalDate,
): HomeSummary {
  const { todayWorkout: told, workoutStreak, weekWorkouts } = summary
  // The rest may have been recorded on another device.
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
