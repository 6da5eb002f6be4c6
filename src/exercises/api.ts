/*
 * Sends the requests for two exercise collections: the trainer's own, which can be changed, and
 * the base catalogue, which is only searched and copied from. Both searches share one parameter
 * builder, and cloning leads from the catalogue to the library. Nothing is cached or caught here,
 * so callers handle failures and refresh their lists.
 */
import { apiClient, readGone, readJson, readVoid } from '@/core/http'
import { pathTo } from '@/core/path'
import type { ExerciseType, Exercise, ExercisePage, SystemExercise } from '@/domain/exercise'

import { buildExerciseSearchParams, type ExerciseSearchParams } from './search'

/**
 * No field is optional: an update has to carry the unchanged values too, and null stands for an
 * empty one.
 */
export interface ExerciseUpdate {
  name: string
  videoUrl: string | null
  videoKey: string | null
  description: string | null
  muscleGroupIds: number[]
  equipmentTypeId: number | null
}

/** The type of an exercise can be set only when it is created. */
export interface NewExercise extends ExerciseUpdate {
  exerciseTypeId: ExerciseType
}

export interface ExerciseUsage {
  templateCount: number
  activeProgramCount: number
}

/** The trainer's own library. */
export const exercisesApi = {
  getExercises: (search: ExerciseSearchParams = {}): Promise<ExercisePage<Exercise>> =>
    readJson(apiClient.get('exercises', { searchParams: buildExerciseSearchParams(search) })),
  // The answer is typed `unknown`, so callers can't take the new exercise's id from it without
  // checking.
  createExercise: (exercise: NewExercise): Promise<unknown> =>
    readJson(apiClient.post('exercises', { json: exercise })),
  updateExercise: (id: string, exercise: ExerciseUpdate): Promise<void> =>
    readVoid(apiClient.put(pathTo`exercises/${id}`, { json: exercise })),
  getExerciseUsage: (id: string): Promise<ExerciseUsage> =>
    readJson(apiClient.get(pathTo`exercises/${id}/usage`)),
  deleteExercise: (id: string): Promise<void> =>
    readGone(apiClient.delete(pathTo`exercises/${id}`)),
}

/** The base catalogue, the same for every trainer. */
export const systemExercisesApi = {
  // Without an argument, the empty search still passes through the parameter builder.
  getSystemExercises: (search: ExerciseSearchParams = {}): Promise<ExercisePage<SystemExercise>> =>
    readJson(
      apiClient.get('system-exercises', { searchParams: buildExerciseSearchParams(search) }),
    ),
  /** Resolves to the id of the copy in the trainer's library. */
  cloneSystemExercise: (id: string, data: object = {}): Promise<string> =>
    readJson(apiClient.post(pathTo`system-exercises/${id}/clone`, { json: data })),
}
