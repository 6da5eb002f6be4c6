/*
 * Clones base exercises one per call; the reactive set holds the id of each running request, so
 * additions of different exercises may overlap.
 */
import { reactive } from 'vue'

import type { SystemExercise } from '@/domain/exercise'
import { announce } from '@/ui/announce'

import { useCloneSystemExercise } from '../queries'

/** Adds single base exercises to the trainer's library and tracks the running additions. */
export function useExerciseAddition(onAdded: (id: string) => void) {
  const { mutateAsync: clone } = useCloneSystemExercise()
  const addedIds = reactive(new Set<string>())

  async function addExercise(exercise: SystemExercise): Promise<void> {
    const { id, name } = exercise
    addedIds.add(id)
    const isAdded = await announce(clone(exercise), `${name} добавлено в вашу библиотеку`)
    addedIds.delete(id)
    // Passes on the base exercise's id, not that of the new copy.
    if (isAdded) onAdded(id)
  }

  return { addedIds, addExercise }
}
