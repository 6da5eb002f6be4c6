import { useQueryClient } from '@tanstack/vue-query'
import { reactive } from 'vue'

import { invalidate } from '@/core/queryHooks'
import { queryKeys } from '@/core/queryKeys'
import type { Exercise, SystemExercise } from '@/domain/exercise'
import type { ProgramDayEntry } from '@/domain/program'
import { toast } from '@/ui/toast'

import { finishEditing } from '../../prescription/openPrescriptions'
import { useAddition, type Place } from './useAddition'
import { useLibraryCopy } from './useLibraryCopy'

export type PickedExercise = Exercise | SystemExercise

/** Exercises on their way into the plan. */
export function usePicks() {
  const queryClient = useQueryClient()
  const { mutateAsync: copyToLibrary } = useLibraryCopy()
  const addToPlan = useAddition()
  const pickedIds = reactive(new Set<string>())

  async function add(
    exercise: PickedExercise,
    place: Place,
  ): Promise<{ isAdded: boolean; entry?: ProgramDayEntry }> {
    const isOwn = 'systemExerciseId' in exercise
    pickedIds.add(exercise.id)
    try {
      // Most of the time it is stored by now: that began when the picker was opened.
      if (!(await finishEditing())) return { isAdded: false }
      const id = isOwn ? exercise.id : await copyToLibrary(exercise)
      const entry = await addToPlan({ ...exercise, id }, place)
      toast.success(`${exercise.name} добавлено${place.target ? ' в альтернативы' : ''}`)
      return { isAdded: true, entry }
    } catch {
      return { isAdded: false } // the write has told why
    } finally {
      pickedIds.delete(exercise.id)
      // Not before: the row that was picked would give way to the copy.
      if (!isOwn) invalidate(queryClient, [queryKeys.exercises.all(), queryKeys.dashboard.all()])
    }
  }

  return { pickedIds, add }
}
