/*
 * Keeps a program's past readable after it is edited. `keepFormerPlan` compares the rows before
 * and after a change and dates what was added, removed or rescheduled; `scheduleOn` and
 * `countExercisesOn` read these dates back. Dates are compared as strings, which works as long as
 * they have the form 2025-03-09.
 */
import { addDays } from '../dates'
import type { FormerExercise, PlannedDay, PlannedExercise, ProgramRow, Schedule } from './plan'

export type Scheduled = Schedule & Pick<ProgramRow, 'formerSchedules'>

/** The schedule of a date, which later changes of the program leave as it was. */
export const scheduleOn = (program: Scheduled, date: string): Schedule =>
  program.formerSchedules?.find(({ until }) => date <= until) ?? program

/** How many exercises of a training day were planned on a date. */
export function countExercisesOn(program: ProgramRow, dayId: string, date: string): number {
  const current = program.trainingDays.find(({ id }) => id === dayId)?.exercises ?? []
  const former = (program.formerExercises ?? []).filter(
    ({ trainingDayId, plannedUntil = '' }) => trainingDayId === dayId && date <= plannedUntil,
  )
  return [...current, ...former].filter(({ plannedFrom = '' }) => plannedFrom <= date).length
}

const listExercises = (days: readonly PlannedDay[]): FormerExercise[] =>
  days.flatMap(({ id, exercises }) =>
    exercises.map((exercise) => ({ ...exercise, trainingDayId: id })),
  )

/**
 * Narrowed to these fields in a fixed order because schedules are compared as JSON: renaming a day
 * or changing its exercises must not look like a new schedule.
 */
const pickSchedule = ({ scheduleModeId, trainingDays }: Schedule): Schedule => ({
  scheduleModeId,
  trainingDays: trainingDays.map(({ id, dayOfWeek, timesPerWeek }) => ({
    id,
    dayOfWeek,
    timesPerWeek,
  })),
})

/** What a changed program keeps of its former plan. The changes count from today on. */
export function keepFormerPlan(
  before: ProgramRow,
  after: ProgramRow,
  today: string,
): Pick<ProgramRow, 'trainingDays' | 'formerExercises' | 'formerSchedules'> {
  const { formerSchedules = [], formerExercises = [] } = before
  const until = addDays(today, -1)
  // A program that starts today has no past day yet, so its new exercises get no first date and no
  // former schedule is kept.
  const hasBegun = before.status !== 'Draft' && before.duration.startDate <= until

  const known = listExercises(before.trainingDays)
  // Ids are gathered over all days, so an exercise moved to another day is neither gone nor new.
  const left = new Set(listExercises(after.trainingDays).map(({ id }) => id))
  const gone = known.filter(({ id }) => !left.has(id))
  const dateNew = (exercise: PlannedExercise): PlannedExercise =>
    hasBegun && known.every(({ id }) => id !== exercise.id)
      ? { ...exercise, plannedFrom: today }
      : exercise

  const former = pickSchedule(before)
  // After one recorded change today, the last entry already ends yesterday, so a further change
  // adds none. Appending in this way also keeps the entries oldest first, on which `scheduleOn`
  // relies.
  const isReplaced =
    hasBegun &&
    (formerSchedules.at(-1)?.until ?? '') < until &&
    JSON.stringify(former) !== JSON.stringify(pickSchedule(after))
  return {
    trainingDays: after.trainingDays.map((day) => ({
      ...day,
      exercises: day.exercises.map(dateNew),
    })),
    formerExercises: [
      ...formerExercises,
      ...gone.map((exercise) => ({ ...exercise, plannedUntil: until })),
    ],
    formerSchedules: isReplaced ? [...formerSchedules, { ...former, until }] : formerSchedules,
  }
}
