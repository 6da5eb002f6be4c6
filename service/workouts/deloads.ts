/*
 * Keeps the deloads of a program's workouts, with at most one left per day and date after a write.
 * Starting and ending share one function, which drops the entry of that workout and adds the new
 * one, if any.
 */
import type { WorkoutDeload } from '@/domain/program'

import { takeBackDeload } from '../notifications/events'
import type { ProgramRow } from '../programs/plan'
import { programs } from '../programs/programs'
import { athleteOf } from './areas'

type Session = Pick<WorkoutDeload, 'trainingDayId' | 'recordedDate'>

/** Sets or removes a workout's deload, and withdraws the notification of the former one. */
function replaceDeload(program: ProgramRow, session: Session, next?: WorkoutDeload): void {
  const { trainingDayId, recordedDate } = session
  const isOfSession = (deload: Session): boolean =>
    deload.trainingDayId === trainingDayId && deload.recordedDate === recordedDate
  const others = program.workoutDeloads.filter((deload) => !isOfSession(deload))
  programs.update(program.id, { workoutDeloads: next ? [...others, next] : others })

  // Looks in the row that was passed in, which must still hold the list from before the update.
  const former = program.workoutDeloads.find(isOfSession)
  const client = athleteOf(program)
  // Starting again with the same reason keeps the notification. When a deload ends, `next` is
  // undefined, so the reasons differ and it is withdrawn.
  if (client && former && former.reasonId !== next?.reasonId) takeBackDeload(client, former)
}

export const startDeload = (program: ProgramRow, deload: WorkoutDeload): void =>
  replaceDeload(program, deload, deload)

export const endDeload = (program: ProgramRow, session: Session): void =>
  replaceDeload(program, session)
