import { useQueryClient } from '@tanstack/vue-query'
import { reactive } from 'vue'

import { invalidate } from '@/core/queryHooks'
import { queryKeys } from '@/core/queryKeys'
import type { Exercise } from '@/domain/exercise'
import type { ProgramDayEntry } from '@/domain/program'
import { addCopyToCatalogue } from '@/exercises/catalogue'
import { announce } from '@/ui/announce'
import { toast } from '@/ui/toast'

import { saveEditing } from '../../prescription/openPrescriptions'
import { useDayEditorScope } from '../scope'
import {
  describeAlternative,
  describeEntry,
  foreseeEntry,
  type PickedExercise,
} from './descriptions'
import { useLibraryCopy } from './useLibraryCopy'

/** Equal for a base exercise and the trainer's copy of it, which takes its place in the lists. */
const identify = (exercise: PickedExercise): string =>
  ('systemExerciseId' in exercise && exercise.systemExerciseId) || exercise.id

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

  /** Copies in the trainer's library by the base exercise's id. */
  const copies = new Map<string, Exercise>()

  async function toOwn(exercise: PickedExercise): Promise<Exercise> {
    if ('systemExerciseId' in exercise) return exercise
    const copy = await copyToLibrary(exercise)
    copies.set(exercise.id, copy)
    return copy
  }

  /** Refreshes the library after the exercise was added: earlier, the copy would replace the picked row. */
  function showCopy(exercise: PickedExercise): void {
    if ('systemExerciseId' in exercise) return
    const copy = copies.get(exercise.id)
    if (copy) addCopyToCatalogue(queryClient, copy)
    invalidate(queryClient, [queryKeys.exercises.all(), queryKeys.dashboard.all()])
  }

  /** Shows the entry before the service's answer. */
  function addToDay(exercise: PickedExercise, dayId: string) {
    const id = refusedIds.get(identify(exercise)) ?? crypto.randomUUID()
    refusedIds.delete(identify(exercise))
    const entry = foreseeEntry(id, exercise)

    async function follow(): Promise<boolean> {
      const isAdded = await newEntries.add(entry, dayId, async () => {
        const own = await toOwn(exercise)
        return { data: describeEntry(own), entry: foreseeEntry(id, own) }
      })
      if (isAdded) toast.success(`${exercise.name} добавлено`)
      else refusedIds.set(identify(exercise), id)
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
      (await saveEditing()) && (await announce(add(), `${exercise.name} добавлено в альтернативы`))
    pickedIds.delete(exercise.id)
    showCopy(exercise)
    return isAdded
  }

  return { pickedIds, addToDay, addToAlternatives }
}
