import { useWrite } from '@/core/queryHooks'
import type { SystemExercise } from '@/domain/exercise'
import { exercisesApi, systemExercisesApi } from '@/exercises/api'

type BaseExercise = Pick<SystemExercise, 'id' | 'name'>

async function findCopy({ id, name }: BaseExercise): Promise<string | undefined> {
  const { items } = await exercisesApi.getExercises({ searchTerm: name, pageSize: 50 })
  return items.find(({ systemExerciseId }) => systemExerciseId === id)?.id
}

/**
 * Plans hold exercises of the trainer's library only, so a base exercise is copied there first: once,
 * also when what followed has failed or the answer was lost. Lists show the copy when they are told.
 */
export function useLibraryCopy() {
  const triedIds = new Set<string>()
  return useWrite(
    async (exercise: BaseExercise) => {
      const former = triedIds.has(exercise.id) ? await findCopy(exercise) : undefined
      triedIds.add(exercise.id)
      return former ?? systemExercisesApi.cloneSystemExercise(exercise.id)
    },
    undefined,
    'Не удалось добавить упражнение',
  )
}
