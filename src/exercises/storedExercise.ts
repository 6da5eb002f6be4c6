import type { QueryClient } from '@tanstack/vue-query'

import { queryKeys } from '@/core/queryKeys'
import { readForPress } from '@/core/readForPress'
import type { Exercise } from '@/domain/exercise'

import { exercisesApi } from './api'
import { fetchAllCatalogPages } from './catalogue'

/**
 * Reads an exercise as it is stored now; undefined if it is gone. The service only has lists: the exercise is
 * looked for by its last known name, then in the whole library.
 */
export async function readStoredExercise(
  queryClient: QueryClient,
  { id, name }: Pick<Exercise, 'id' | 'name'>,
): Promise<Exercise | undefined> {
  const find = async (searchTerm: string): Promise<Exercise | undefined> => {
    const found = await fetchAllCatalogPages({ searchTerm }, (search) =>
      readForPress(queryClient, {
        queryKey: queryKeys.exercises.list(search),
        queryFn: () => exercisesApi.getExercises(search),
      }),
    )
    return found.find((exercise) => exercise.id === id)
  }
  return (await find(name)) ?? find('')
}
