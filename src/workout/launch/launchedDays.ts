import type { LocalDate } from '@/core/dates'
import { isDone, type WorkoutResult } from '@/domain/workout'
import type { WorkoutLaunchClient, WorkoutLaunchDay } from '@/domain/workoutLaunch'

import { isDayRecorded } from '../dayRecorded'

export const findResults = (
  { resultsByDay }: WorkoutLaunchClient,
  day: Pick<WorkoutLaunchDay, 'id'>,
): WorkoutResult[] => resultsByDay.find(({ dayId }) => dayId === day.id)?.results ?? []

/** The date under which a training day of the client is recorded now. */
type DateOf = (day: WorkoutLaunchDay) => LocalDate

/** Recomputes each day's progress and last date, which the service sent before newer results were added. */
export function recount(card: WorkoutLaunchClient, dateOf: DateOf): WorkoutLaunchClient {
  const trainingDays = card.program.trainingDays.map((day) => {
    const results = findResults(card, day)
    const dates = results
      .filter(isDone)
      .map(({ recordedDate }) => recordedDate)
      .sort()
    const date = dateOf(day)
    const ofDate = results.filter(({ recordedDate }) => recordedDate === date)
    return {
      ...day,
      completedExerciseCount: ofDate.filter(isDone).length,
      totalExerciseCount: Math.max(day.exercises.length, ofDate.length),
      lastRecordedDate: dates.at(-1) ?? day.lastRecordedDate,
    }
  })
  return { ...card, program: { ...card.program, trainingDays } }
}

/** The training day selected at first: one begun but not finished, else the next one in the program. */
export function proposeDay(
  card: WorkoutLaunchClient,
  dateOf: DateOf,
  /** Whether this device has unrecorded input for the day. */
  isEntered: (day: WorkoutLaunchDay) => boolean,
): string | undefined {
  const { nextDayId, program } = card
  const resultsOf = (day: WorkoutLaunchDay) => findResults(card, day)
  const open = program.trainingDays.filter(
    (day) => !isDayRecorded(day.exercises, resultsOf(day), dateOf(day)),
  )
  const begun = open.find((day) =>
    resultsOf(day).some(({ recordedDate }) => recordedDate === dateOf(day)),
  )
  const next = program.trainingDays.find(({ id }) => id === nextDayId)
  return (open.find(isEntered) ?? begun ?? next ?? program.trainingDays[0])?.id
}
