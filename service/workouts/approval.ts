/*
 * Relates exercises from workouts to the trainer's library and to the plan. One function maps a
 * system exercise to the trainer's copy of it and has a copy made only if there is none; the other
 * enters a replacement in the program as an alternative of the planned exercise.
 */
import { randomUUID } from 'node:crypto'

import { cloneSystemExercise, exercises, findSystemExercise, libraryOf } from '../exercises/library'
import { clients } from '../people'
import { addAlternative } from '../programs/alternatives'
import { changeExercises } from '../programs/days'
import type { ProgramRow } from '../programs/plan'
import { programs } from '../programs/programs'
import { defaultWork } from '../programs/routes/planAlternatives'
import type { ResultRow } from './sessions'

/** Programs only refer to the trainer's library, so a base exercise is copied to it first. */
export function toOwnExercise(exerciseId: string, program: ProgramRow): string {
  const base = findSystemExercise(exerciseId)
  if (!base) return exerciseId
  // The trainer of the program's client comes first; the program's own trainerId serves when no
  // client is found.
  const trainerId = clients.get(program.clientId ?? '')?.trainerId ?? program.trainerId
  // An earlier copy is recognised by its systemExerciseId, so using the same base exercise again
  // returns the same id.
  const copy = libraryOf(trainerId).find(({ systemExerciseId }) => systemExerciseId === exerciseId)
  const clone = { id: randomUUID(), trainerId, createdOnUtc: new Date().toISOString() }
  return (copy ?? cloneSystemExercise(base, clone)).id
}

/** An exercise that the trainer has recorded as a replacement becomes an approved alternative. */
export function approveAlternative(program: ProgramRow, result: ResultRow): void {
  const { trainingDayId, exerciseEntryId, exerciseId } = result
  const done = exercises.get(exerciseId)
  const trainingDays = changeExercises(program.trainingDays, trainingDayId, (entries) =>
    entries.map((entry) => {
      // The planned exercise counts as known too, so neither it nor an alternative already listed
      // is added a second time.
      const isKnown = [entry, ...entry.alternatives].some((each) => each.exerciseId === exerciseId)
      if (!done || entry.id !== exerciseEntryId || isKnown) return entry
      const ownWork = defaultWork(entry, done)
      return addAlternative(entry, { id: randomUUID(), exerciseId, ownWork })
    }),
  )
  programs.update(program.id, { trainingDays })
}
