import type { LocalDate } from '@/core/dates'
import { isDone, type WorkoutResult } from '@/domain/workout'
import type { WorkoutLaunchClient } from '@/domain/workoutLaunch'

import { isDayRecorded } from '../dayRecorded'

const findResults = ({ resultsByDay }: WorkoutLaunchClient, id: string): WorkoutResult[] =>
  resultsByDay.find(({ dayId }) => dayId === id)?.results ?? []

/** Nobody records ahead: a later date is the day of a client further east. */
const isOfToday = ({ recordedDate }: WorkoutResult, today: LocalDate): boolean =>
  recordedDate >= today

/** What is told of the days follows from their results, of which there may be more by now. */
export function recount(card: WorkoutLaunchClient, today: LocalDate): WorkoutLaunchClient {
  const trainingDays = card.program.trainingDays.map((day) => {
    const done = findResults(card, day.id).filter(isDone)
    const dates = done.map(({ recordedDate }) => recordedDate).sort()
    return {
      ...day,
      completedExerciseCount: done.filter((result) => isOfToday(result, today)).length,
      lastRecordedDate: dates.at(-1) ?? day.lastRecordedDate,
    }
  })
  return { ...card, program: { ...card.program, trainingDays } }
}

/** The day that is begun today and not finished is gone on with; else comes the next one. */
export function proposeDay(
  card: WorkoutLaunchClient,
  today: LocalDate,
  /** Those of which something is entered, but not recorded yet. */
  enteredDayIds: ReadonlySet<string>,
): string | undefined {
  const { nextDayId, program } = card
  const entered = program.trainingDays.find(({ id }) => enteredDayIds.has(id))
  const begun = program.trainingDays.find(({ id, exercises }) => {
    const results = findResults(card, id)
    const ofToday = results.find((result) => isOfToday(result, today))
    return ofToday && !isDayRecorded(exercises, results, ofToday.recordedDate)
  })
  const next = program.trainingDays.find(({ id }) => id === nextDayId)
  return (entered ?? begun ?? next ?? program.trainingDays[0])?.id
}
