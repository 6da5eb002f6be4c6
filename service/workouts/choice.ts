import type { ExerciseSource } from '@/domain/workout'

import { found, problem } from '../api/http'
import { exercises, findSystemExercise } from '../exercises/library'
import type { Side } from '../notifications/titles'
import { clients } from '../people'
import type { PlannedExercise, ProgramRow } from '../programs/plan'
import { toOwnExercise } from './approval'

/** The exercise that was done instead of the planned one. Without any field, the existing choice stays. */
export interface Substitution {
  allowedSubstitutionId?: string | null
  adHocExerciseId?: string | null
  adHocSystemExerciseId?: string | null
  performedExercise?: { exerciseId: string } | null
}

/** The planned exercise of a result, and the one who records it. */
export interface Place {
  by: Side
  program: ProgramRow
  /** The planned exercise; undefined if the program no longer contains it. */
  planned: PlannedExercise | undefined
}

/** Includes deleted exercises, since a workout may have begun before the deletion. */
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
  /** Set only for replacements that the trainer hasn't approved. */
  adHocSource?: ExerciseSource
}

/** The library that contains the exercise; undefined for exercises of other trainers. */
function sourceOf(exerciseId: string, program: ProgramRow): ExerciseSource | undefined {
  if (findSystemExercise(exerciseId)) return 'System'
  const owner = exercises.get(exerciseId)?.trainerId
  const trainers = [program.trainerId, clients.get(program.clientId ?? '')?.trainerId]
  return owner && trainers.includes(owner) ? 'Trainer' : undefined
}

function refuse(error_code: string, detail: string) {
  return problem(409, { error_code: `WorkoutResults.${error_code}`, detail })
}

/** Throws if the trainer forbids free replacements, or has approved alternatives to choose from. */
export function checkClientsFreedom({ program, planned }: Omit<Place, 'by'>): void {
  if (planned && planned.alternatives.length > 0) {
    throw refuse('ApprovedSubstitutionsAvailable', 'Выберите одну из альтернатив тренера')
  }
  if (!program.allowClientAdHocSubstitutions) {
    throw refuse('ClientAdHocSubstitutionsDisabled', 'Тренер не разрешил свободную замену')
  }
}

/** The exercise that a write chooses; undefined if it doesn't change the exercise. */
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
  // an alternative counts as approved even if the trainer has deleted it since the workout
  const isFree = !allowedSubstitutionId && exerciseId !== planned?.exerciseId
  if (by === 'trainer') return { exerciseId: toOwnExercise(exerciseId, program) }
  if (!isFree) return { exerciseId }
  checkClientsFreedom(place)
  return { exerciseId, adHocSource: source }
}
