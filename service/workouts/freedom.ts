/*
 * Decides whether a client may freely replace a planned exercise, and returns the program and the
 * exercise if so. The checks narrow down from ownership and status to the day, the exercise and
 * finally the trainer's permission; the first that fails determines the error.
 */
import { problem, type ApiContext } from '../api/http'
import { signedInClient } from '../api/people'
import type { PlannedExercise, ProgramRow } from '../programs/plan'
import { programs } from '../programs/programs'
import { checkClientsFreedom, findPlanned } from './choice'

interface EntryIds {
  programId: string
  trainingDayId: string
  exerciseEntryId: string
}

/**
 * Adds the prefix, so 'NotFound' becomes 'AssignedPrograms.NotFound'. These refusals are 404,
 * while those of checkClientsFreedom are 409.
 */
function refuse(code: string, detail: string) {
  return problem(404, { error_code: `AssignedPrograms.${code}`, detail })
}

/** Throws unless the signed-in client may currently replace the exercise by any other. */
export function findFreeExercise(
  context: ApiContext,
  { programId, trainingDayId, exerciseEntryId }: EntryIds,
): { program: ProgramRow; planned: PlannedExercise } {
  const program = programs.get(programId)
  // An unknown program and one of another client get the same answer, so the caller can't tell
  // them apart.
  if (program?.clientId !== signedInClient(context).id) {
    throw refuse('NotFound', 'Программа не найдена')
  }
  if (program.status !== 'Active') throw refuse('ProgramNotActive', 'Программа не активна')
  const hasDay = program.trainingDays.some(({ id }) => id === trainingDayId)
  if (!hasDay) throw refuse('TrainingDayNotFound', 'Тренировочный день не найден')
  // Finds deleted exercises as well, although their day must still exist.
  const planned = findPlanned(program, { trainingDayId, exerciseEntryId })
  if (!planned) throw refuse('ExerciseEntryNotFound', 'Упражнение не найдено')
  checkClientsFreedom({ program, planned })
  return { program, planned }
}
