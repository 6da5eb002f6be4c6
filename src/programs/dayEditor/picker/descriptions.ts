/*
 * Turns a picked exercise into request data for the service and into the entry shown before the
 * answer. Both start from the defaults of the exercise's type, so the foreseen entry can be
 * compared with the stored one.
 */
import { ExerciseType, type Exercise, type SystemExercise } from '@/domain/exercise'
import { defaultPrescriptionForType, defaultWorkForType } from '@/domain/prescription'
import type { ProgramDayEntry } from '@/domain/program'
import type { NewAlternative, NewEntry } from '@/domain/programRequests'
import { IntensityTechnique } from '@/domain/technique'

export type PickedExercise = Exercise | SystemExercise

/** An exercise of the trainer's library. */
type OwnExercise = Pick<Exercise, 'id' | 'exerciseTypeId'>

export const describeEntry = ({ id: exerciseId, exerciseTypeId }: OwnExercise): NewEntry => ({
  ...defaultPrescriptionForType(exerciseTypeId),
  exerciseId,
  intensityTechniqueId: IntensityTechnique.None,
})

/** An alternative of another exercise type gets that type's default prescription. */
export function describeAlternative(
  exercise: OwnExercise,
  target: ProgramDayEntry,
  hasLoads: boolean,
): NewAlternative {
  // Without figures of its own, the alternative follows the main exercise.
  if (exercise.exerciseTypeId === target.exerciseTypeId) return { exerciseId: exercise.id }
  const { weight, rpe, rir, ...blueprint } = describeEntry(exercise)
  // Spreading false adds nothing, so without loads the three keys are absent rather than empty.
  const loads = hasLoads && { weight, rpe, rir }
  // The empty list comes last and so replaces one from the defaults.
  return { ...blueprint, ...loads, individualSetPrescriptions: [] }
}

/** The new entry as the service will return it. */
export function foreseeEntry(id: string, exercise: PickedExercise): ProgramDayEntry {
  // Picked exercises may lack a type. The entry's type and its default work both use this
  // fallback, so they agree.
  const exerciseTypeId = exercise.exerciseTypeId ?? ExerciseType.Strength
  return {
    id,
    order: 0,
    exerciseName: exercise.name,
    exerciseTypeId,
    exerciseTypeName: exercise.exerciseTypeName,
    muscleGroups: exercise.muscleGroups,
    equipmentTypeId: exercise.equipmentTypeId,
    equipmentTypeName: exercise.equipmentTypeName,
    description: exercise.description,
    videoUrl: null,
    videoFileUrl: null,
    exerciseGroupId: null,
    note: null,
    ...defaultWorkForType(exerciseTypeId),
    intensityTechniqueName: '',
  }
}
