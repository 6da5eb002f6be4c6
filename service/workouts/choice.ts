import type { ExerciseSource } from '@/domain/workout'

import { found, problem } from '../api/http'
import { exercises, findSystemExercise } from '../exercises/library'
import type { Side } from '../notifications/titles'
import { clients } from '../people'
import type { PlannedExercise, ProgramRow } from '../programs/plan'
import { toOwnExercise } from './approval'

/** What a write says of the exercise that was done; nothing at all leaves it as it is. */
export interface Substitution {
  allowedSubstitutionId?: string | null
  adHocExerciseId?: string | null
  adHocSystemExerciseId?: string | null
  performedExercise?: { exerciseId: string } | null
}

/** Where something is recorded, and by whom. */
export interface Place {
  by: Side
  program: ProgramRow
  /** Undefined when the exercise has left the program since. */
  planned: PlannedExercise | undefined
}

/** Also one that has left the program: the workout may have begun before. */
export function findPlanned(
  program: ProgramRow,
  { trainingDayId, exerciseEntryId }: { trainingDayId: string; exerciseEntryId: string },
): PlannedExercise | undefined {
  const isMeant = ({ id }: PlannedExercise): boolean => id === exerciseEntryId
  const day = program.trainingDays.find(({ id }) => id === trainingDayId)
  return (
    day?.exercises.find(isMeant) ??
    program.formerExercises?.find((each) => isMeant(each) && each.trainingDayId === trainingDayId)
  )
}

export interface Choice {
  exerciseId: string
  /** Only what a client chose without the trainer has one. */
  adHocSource?: ExerciseSource
}

/** Other trainers' exercises are out of reach. */
function sourceOf(exerciseId: string, program: ProgramRow): ExerciseSource | undefined {
  if (findSystemExercise(exerciseId)) return 'System'
  const owner = exercises.get(exerciseId)?.trainerId
  const trainers = [program.trainerId, clients.get(program.clientId ?? '')?.trainerId]
  return owner && trainers.includes(owner) ? 'Trainer' : undefined
}

function refuse(error_code: string, detail: string) {
  return problem(409, { error_code: `WorkoutResults.${error_code}`, detail })
}

/** Without the trainer, clients choose only where the program allows it. */
export function checkClientsFreedom({ program, planned }: Omit<Place, 'by'>): void {
  if (planned && planned.alternatives.length > 0) {
    throw refuse('ApprovedSubstitutionsAvailable', 'Выберите одну из альтернатив тренера')
  }
  if (!program.allowClientAdHocSubstitutions) {
    throw refuse('ClientAdHocSubstitutionsDisabled', 'Тренер не разрешил свободную замену')
  }
}

/** Which exercise was done, when the write names another one than it was until now. */
export function chooseExercise(
  substitution: Substitution,
  place: Place,
  current: string,
): Choice | undefined {
  const { allowedSubstitutionId, adHocExerciseId, adHocSystemExerciseId } = substitution
  const { program, planned, by } = place
  const alternative = planned?.alternatives.find(({ id }) => id === allowedSubstitutionId)
  const exerciseId =
    alternative?.exerciseId ??
    adHocExerciseId ??
    adHocSystemExerciseId ??
    substitution.performedExercise?.exerciseId
  if (!exerciseId) {
    if (allowedSubstitutionId) throw problem(404, { detail: 'Альтернатива: не найдено' })
    const isTakenBack = allowedSubstitutionId === null && planned
    return isTakenBack ? { exerciseId: planned.exerciseId } : undefined
  }
  if (exerciseId === current) return undefined
  const source = found(sourceOf(exerciseId, program), 'Упражнение')
  // an alternative may have left the program while its result waited for a connection
  const isFree = !allowedSubstitutionId && exerciseId !== planned?.exerciseId
  if (by === 'trainer') return { exerciseId: toOwnExercise(exerciseId, program) }
  if (!isFree) return { exerciseId }
  checkClientsFreedom(place)
  return { exerciseId, adHocSource: source }
}
