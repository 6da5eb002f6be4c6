import { useQueryClient } from '@tanstack/vue-query'

import { useWrite } from '@/core/queryHooks'
import type { Exercise, SystemExercise } from '@/domain/exercise'
import { systemExercisesApi } from '@/exercises/api'
import { toCopy } from '@/exercises/catalogue'
import { findLibraryCopy } from '@/exercises/libraryCopies'

/**
 * Programs only refer to the trainer's library, so a base exercise is copied to it first. Doesn't refresh
 * the lists; callers do so when the exercise was added.
 */
export function useLibraryCopy() {
  const queryClient = useQueryClient()
  return useWrite({
    write: async (exercise: SystemExercise): Promise<Exercise> =>
      (await findLibraryCopy(queryClient, exercise)) ??
      toCopy(exercise, await systemExercisesApi.cloneSystemExercise(exercise.id)),
    ifLost: 'sendAgain', // the copy is looked for first
    failure: 'Не удалось добавить упражнение',
  })
}
