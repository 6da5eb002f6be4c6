/*
 * Holds the exercises of all trainers and turns rows into the form that the API returns. Rows
 * store only ids of types, muscle groups and equipment; the names are looked up on reading.
 * Trainers get catalogue exercises by cloning, which copies the content into a row of their own
 * that can then be edited freely.
 */
import {
  EQUIPMENT_TYPE_LABELS,
  EXERCISE_TYPE_LABELS,
  MUSCLE_GROUP_LABELS,
  type Exercise,
  type ExerciseDetails,
  type SystemExercise,
} from '@/domain/exercise'

import type { ExerciseFacts } from '../programs/plan'
import { table } from '../store'
import { baseCatalogue } from './catalogue'

/** An exercise of a trainer's library. Deleted ones are kept, since clients' programs refer to them. */
export interface ExerciseRow extends ExerciseFacts {
  id: string
  trainerId: string
  name: string
  equipmentTypeId: number | null
  description: string | null
  videoUrl: string | null
  /**
   * The storage key of an uploaded video, as opposed to the address of a linked one above.
   */
  videoKey: string | null
  /**
   * The catalogue exercise that this one was cloned from, or null for the trainer's own.
   */
  systemExerciseId: string | null
  isDeleted: boolean
  createdOnUtc: string
}

export const exercises = table<ExerciseRow>('exercises')

/** Returns a stored file's address. */
export type FileUrl = (key: string | null) => string | null

/**
 * Asks for just four fields, so it also works for data that isn't a complete library row.
 */
export function describeDetails(
  exercise: Pick<
    ExerciseRow,
    'exerciseTypeId' | 'muscleGroupIds' | 'equipmentTypeId' | 'description'
  >,
): ExerciseDetails {
  // An unknown muscle group keeps its id with an empty name; unknown equipment keeps its id with a
  // null name.
  const { exerciseTypeId, muscleGroupIds, equipmentTypeId, description } = exercise
  return {
    exerciseTypeId,
    exerciseTypeName: EXERCISE_TYPE_LABELS[exerciseTypeId],
    muscleGroups: muscleGroupIds.map((id) => ({ id, name: MUSCLE_GROUP_LABELS[id] ?? '' })),
    equipmentTypeId,
    equipmentTypeName:
      equipmentTypeId === null ? null : (EQUIPMENT_TYPE_LABELS[equipmentTypeId] ?? null),
    description,
  }
}

export function describeExercise(exercise: ExerciseRow, fileUrl: FileUrl): Exercise {
  const { id, name, videoUrl, videoKey, systemExerciseId } = exercise
  return {
    id,
    name,
    ...describeDetails(exercise),
    videoUrl,
    videoKey,
    hasUploadedVideo: videoKey !== null,
    videoFileUrl: fileUrl(videoKey),
    systemExerciseId,
  }
}

/**
 * Leaves out deleted exercises, which can still be read by id from the table.
 */
export function libraryOf(trainerId: string): ExerciseRow[] {
  return exercises
    .filter((exercise) => exercise.trainerId === trainerId && !exercise.isDeleted)
    .sort((a, b) => a.name.localeCompare(b.name, 'ru'))
}

export function findSystemExercise(id: string): SystemExercise | undefined {
  return baseCatalogue.find((exercise) => exercise.id === id)
}

/**
 * The caller chooses id, owner and creation time. Aliases aren't copied, so a search finds a clone
 * by its name only.
 */
export function cloneSystemExercise(
  base: SystemExercise,
  clone: Pick<ExerciseRow, 'id' | 'trainerId' | 'createdOnUtc'>,
): ExerciseRow {
  return exercises.put({
    ...clone,
    name: base.name,
    exerciseTypeId: base.exerciseTypeId,
    muscleGroupIds: base.muscleGroups.map((group) => group.id),
    equipmentTypeId: base.equipmentTypeId,
    description: base.description,
    videoUrl: null,
    videoKey: null,
    systemExerciseId: base.id,
    isDeleted: false,
  })
}
