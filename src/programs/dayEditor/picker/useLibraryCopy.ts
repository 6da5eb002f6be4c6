import { useWrite } from '@/core/queryHooks'
import type { SystemExercise } from '@/domain/exercise'
import { exercisesApi, systemExercisesApi } from '@/exercises/api'

type BaseExercise = Pick<SystemExercise, 'id' | 'name'>

/**
 * Programs only refer to the trainer's library, so a base exercise is copied to it first. An existing copy
 * is reused: it may be on another page of the list, or come from an earlier, incomplete try.
 */
async function copyToLibrary({ id, name }: BaseExercise): Promise<string> {
  const { items } = await exercisesApi.getExercises({ searchTerm: name, pageSize: 50 })
  const copy = items.find(({ systemExerciseId }) => systemExerciseId === id)
  return copy?.id ?? systemExercisesApi.cloneSystemExercise(id)
}

/** Doesn't refresh the lists; callers do so when the exercise was added. */
export const useLibraryCopy = () =>
  useWrite({
    write: copyToLibrary,
    ifLost: 'sendAgain', // the copy is looked for first
    failure: 'Не удалось добавить упражнение',
  })
