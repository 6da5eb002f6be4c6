import { useQueryClient } from '@tanstack/vue-query'
import { reactive } from 'vue'

import { invalidate } from '@/core/queryHooks'
import { queryKeys } from '@/core/queryKeys'
import type { ProgramDayEntry } from '@/domain/program'
import { announce } from '@/ui/announce'
import { toast } from '@/ui/toast'

import { finishEditing } from '../../prescription/openPrescriptions'
import { useDayEditorScope } from '../scope'
import {
  describeAlternative,
  describeEntry,
  foreseeEntry,
  type PickedExercise,
} from './descriptions'
import { useLibraryCopy } from './useLibraryCopy'

/** Adds picked exercises to the plan. */
export function usePicks() {
  const queryClient = useQueryClient()
  const { plan, hasLoads, addAlternative, newEntries } = useDayEditorScope()
  const { mutateAsync: copyToLibrary } = useLibraryCopy()
  /** Alternatives that are being added. */
  const pickedIds = reactive(new Set<string>())
  /**
   * Temporary ids of refused exercises, by which their typed values are found when they are picked again.
   */
  const refusedIds = new Map<string, string>()

  const isOwn = (exercise: PickedExercise) => 'systemExerciseId' in exercise

  const toOwn = async (exercise: PickedExercise) => ({
    ...exercise,
    id: isOwn(exercise) ? exercise.id : await copyToLibrary(exercise),
  })

  /** Refreshes the library after the exercise was added: earlier, the copy would replace the picked row. */
  function showCopy(exercise: PickedExercise): void {
    if (isOwn(exercise)) return
    invalidate(queryClient, [queryKeys.exercises.all(), queryKeys.dashboard.all()])
  }

  /** Shows the entry before the service's answer. */
  function addToDay(exercise: PickedExercise, dayId: string) {
    const id = refusedIds.get(exercise.id) ?? crypto.randomUUID()
    refusedIds.delete(exercise.id)
    const entry = foreseeEntry(id, exercise)

    async function follow(): Promise<boolean> {
      const isAdded = await newEntries.add(entry, dayId, async () =>
        describeEntry(await toOwn(exercise)),
      )
      if (isAdded) toast.success(`${exercise.name} добавлено`)
      else refusedIds.set(exercise.id, id)
      showCopy(exercise)
      return isAdded
    }
    return { entry, isAdded: follow() }
  }

  async function addToAlternatives(
    exercise: PickedExercise,
    dayId: string,
    target: ProgramDayEntry,
  ): Promise<boolean> {
    async function add(): Promise<void> {
      const data = describeAlternative(await toOwn(exercise), target, hasLoads)
      await addAlternative.mutateAsync({
        programId: plan.value.id,
        dayId,
        entryId: target.id,
        data,
      })
    }
    pickedIds.add(exercise.id)
    // Saving the open fields began when the picker was opened, and is usually done by now.
    const isAdded =
      (await finishEditing()) &&
      (await announce(add(), `${exercise.name} добавлено в альтернативы`))
    pickedIds.delete(exercise.id)
    showCopy(exercise)
    return isAdded
  }

  return { pickedIds, addToDay, addToAlternatives }
}
