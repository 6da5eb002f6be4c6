/*
 * Derives notifications about training from recorded results and planned days: workouts, feedback,
 * deloads, missed days, weak weeks and inactivity. tellOfTraining first reports what was recorded,
 * then finds the day from which the client counts as inactive. That day ends the search for missed
 * workouts and weak weeks, so a client who has stopped gets one inactivity notification instead of
 * a growing series.
 */
import { NotificationType } from '@/domain/notification'

import { countPresentDays } from '../clients/absences'
import { addDays, weekdayOf } from '../dates'
import { WorkoutDays } from '../home/workoutDays'
import { fullName, type ClientRow } from '../people'
import type { ProgramRow } from '../programs/plan'
import { programs } from '../programs/programs'
import { nameOf } from '../workouts/daySummary'
import { resultsOfAthlete } from '../workouts/results'
import { isDone } from '../workouts/sessions'
import { tellOfAnswer, tellOfDeload, tellOfWorkout } from './events'
import { isWithin, tellInTheMorning, type Days } from './mornings'

const QUIET_DAYS = 10
const MONDAY = 1
/** The share of a week's planned workouts below which the trainer is notified. */
const LEAST_DONE = 0.5

/**
 * Gives undefined if the program or the day no longer exists. The callers then skip the workout or
 * deload.
 */
const dayOf = (program: ProgramRow | undefined, id: string) =>
  program?.trainingDays.find((day) => day.id === id)

function tellOfWorkouts(client: ClientRow, days: Days): void {
  const results = resultsOfAthlete(client.id, '', days.today).filter(isDone)
  for (const result of results.filter(({ recordedDate }) => isWithin(recordedDate, days))) {
    const { recordedDate: date, createdOnUtc, feedback } = result
    const day = dayOf(programs.get(result.programId), result.trainingDayId)
    // The name of whoever recorded the result decides the side: anything but the client's full
    // name counts as the trainer.
    const by = result.recordedBy === fullName(client) ? 'client' : 'trainer'
    if (day) tellOfWorkout(client, by, { day, date }, createdOnUtc)
    if (feedback) tellOfAnswer(client, result, nameOf(result.exerciseId), `${date}T15:30:00.000Z`)
  }
  for (const program of programs.filter(({ clientId }) => clientId === client.id)) {
    for (const { trainingDayId, recordedDate: date, reasonId } of program.workoutDeloads) {
      const day = dayOf(program, trainingDayId)
      if (!day || !isWithin(date, days)) continue
      // Five minutes before the morning's notifications, so on the same day the deload comes
      // earlier in the order.
      tellOfDeload(client, 'client', { day, date }, reasonId, `${date}T05:55:00.000Z`)
    }
  }
}

function tellOfWeek(client: ClientRow, workoutDays: WorkoutDays, monday: string, days: Days): void {
  // The marks of the seven days before this Monday: null is a day without a planned workout, false
  // a missed one and true a completed one.
  const week = [1, 2, 3, 4, 5, 6, 7].map((before) => workoutDays.mark(addDays(monday, -before)))
  const planned = week.filter((mark) => mark !== null).length
  const done = week.filter(Boolean).length
  // With 4 planned, 2 done is exactly half and not reported, while 1 done gives "1 из 4". An empty
  // plan must be excluded first, because 0 / 0 is NaN and would pass as too little.
  if (planned === 0 || done / planned >= LEAST_DONE) return
  const type = NotificationType.LowCompliance
  tellInTheMorning(client, days, { type, date: monday, about: `${done} из ${planned}` })
}

/** Notifies of recorded workouts, and of missed ones until the client has stopped training. */
export function tellOfTraining(client: ClientRow, days: Days): void {
  tellOfWorkouts(client, days)
  const lastDate = resultsOfAthlete(client.id, '', days.today).findLast(isDone)?.recordedDate
  // Without a completed workout there is no day to count from, so neither inactivity nor missed
  // workouts are reported.
  if (lastDate === undefined) return

  let quietSince = addDays(lastDate, QUIET_DAYS)
  // Moves the day on until 10 present days have passed. If the last workout was on the 1st and
  // only 7 days count by the 11th, three more present days make it the 14th. The search ends after
  // today, and tellInTheMorning then drops the date.
  while (quietSince <= days.today && countPresentDays(client, lastDate, quietSince) < QUIET_DAYS) {
    quietSince = addDays(quietSince, 1)
  }
  tellInTheMorning(client, days, { type: NotificationType.Inactivity, date: quietSince })
  const workoutDays = new WorkoutDays(client.id, days.today)
  for (let date = days.from; date < days.today && date < quietSince; date = addDays(date, 1)) {
    if (weekdayOf(date) === MONDAY) tellOfWeek(client, workoutDays, date, days)
    if (workoutDays.mark(date) !== false) continue
    const type = NotificationType.MissedWorkout
    // A missed workout is reported the next morning, when its day is over. For yesterday's that
    // would be today, which is outside the period and is left for a later run.
    tellInTheMorning(client, days, { type, date: addDays(date, 1) })
  }
}
