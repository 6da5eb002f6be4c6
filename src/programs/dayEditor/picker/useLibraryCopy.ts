import { useWrite } from '@/core/queryHooks'
import type { SystemExercise } from '@/domain/exercise'
import { exercisesApi, systemExercisesApi } from '@/exercises/api'

type BaseExercise = Pick<SystemExercise, 'id' | 'name'>

/**
 * Plans hold exercises of the trainer's library only, so a base exercise is copied there first. A copy
 * that is there already serves again: it may stand on another page of the list, or be left over from a
 * try that failed later or was never answered.
 */
async function copyToLibrary({ id, name }: BaseExercise): Promise<string> {
  const { items } = await exercisesApi.getExercises({ searchTerm: name, pageSize: 50 })
  const copy = items.find(({ systemExerciseId }) => systemExerciseId === id)
  return copy?.id ?? systemExercisesApi.cloneSystemExercise(id)
}

/** Lists show the copy when they are told. */
export const useLibraryCopy = () =>
  useWrite(copyToLibrary, undefined, 'Не удалось добавить упражнение')
