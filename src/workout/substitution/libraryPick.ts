import { ExerciseType, type ExerciseDetails } from '@/domain/exercise'
import type { ExerciseSource, SubstitutionCandidate, SubstitutionSelection } from '@/domain/workout'

/** An exercise from the trainer's own or the base library. */
export interface LibraryExercise extends Omit<ExerciseDetails, 'exerciseTypeId'> {
  id: string
  name: string
  exerciseTypeId: ExerciseType | null
  videoUrl?: string | null
  videoKey?: string | null
}

/** A chosen replacement whose reason isn't given yet. */
export type ChosenExercise = Omit<SubstitutionSelection, 'substitutionReason'>

/** Copies the exercise's details, since it may be changed or deleted before the result is read. */
export function pickFromLibrary(exercise: LibraryExercise, source: ExerciseSource): ChosenExercise {
  const { id, name, exerciseTypeId, videoUrl = null, videoKey = null } = exercise
  return {
    ...(source === 'Trainer' ? { adHocExerciseId: id } : { adHocSystemExerciseId: id }),
    performedExercise: {
      exerciseId: id,
      exerciseName: name,
      exerciseTypeId: exerciseTypeId ?? ExerciseType.Strength,
      exerciseTypeName: exercise.exerciseTypeName,
      muscleGroups: exercise.muscleGroups,
      equipmentTypeId: exercise.equipmentTypeId,
      equipmentTypeName: exercise.equipmentTypeName,
      description: exercise.description,
      videoUrl,
      videoKey,
    },
  }
}

/** "Силовое · Гантели" */
export const describeKind = ({
  exerciseTypeName,
  equipmentTypeName,
}: Pick<ExerciseDetails, 'exerciseTypeName' | 'equipmentTypeName'>): string =>
  [exerciseTypeName, equipmentTypeName].filter(Boolean).join(' · ')

const SOURCES: Readonly<Record<ExerciseSource, string>> = {
  Trainer: 'Библиотека тренера',
  System: 'Базовая библиотека',
}

export const describeCandidate = (candidate: SubstitutionCandidate): string =>
  `${describeKind(candidate)} · ${SOURCES[candidate.source]}`
