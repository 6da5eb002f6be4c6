import { ExerciseType, type ExerciseDetails } from '@/domain/exercise'
import type { ExerciseSource, SubstitutionCandidate, SubstitutionSelection } from '@/domain/workout'

/** An exercise as the libraries list it. */
export interface LibraryExercise extends Omit<ExerciseDetails, 'exerciseTypeId'> {
  id: string
  name: string
  exerciseTypeId: ExerciseType | null
  videoUrl?: string | null
  videoKey?: string | null
}

/** What is done instead, as long as nobody has said why. */
export type ChosenExercise = Omit<SubstitutionSelection, 'substitutionReason'>

/** The exercise as it is now: it may have changed, or be gone, when somebody reads the result. */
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
