import type { QueryClient } from '@tanstack/vue-query'

import { queryKeys } from '@/core/queryKeys'
import type { Exercise, SystemExercise } from '@/domain/exercise'

import { exercisesApi } from './api'

type BaseExercise = Pick<SystemExercise, 'id' | 'name'>

async function findByName(name: string, { id }: BaseExercise): Promise<Exercise | undefined> {
  const { items } = await exercisesApi.getExercises({ searchTerm: name, pageSize: 50 })
  return items.find(({ systemExerciseId }) => systemExerciseId === id)
}

/** Finds the trainer's copy of a base exercise. It may have been renamed, or be on any page of the list. */
export async function findLibraryCopy(
  queryClient: QueryClient,
  exercise: BaseExercise,
): Promise<Exercise | undefined> {
  const copy = await findByName(exercise.name, exercise)
  if (copy) return copy
  const catalogue = queryClient.getQueryData<{ trainerExercises: Exercise[] }>(
    queryKeys.exerciseCatalog.intro(),
  )
  const known = catalogue?.trainerExercises.find(
    ({ systemExerciseId }) => systemExerciseId === exercise.id,
  )
  return known && findByName(known.name, exercise) // it may have been deleted since
}
