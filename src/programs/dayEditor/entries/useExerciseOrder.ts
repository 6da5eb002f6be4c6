import { computed, shallowRef, watch } from 'vue'

import { compareByOrderThenId, reorderByIds } from '@/domain/order'
import type { TrainingDay } from '@/domain/program'

import { useDayEditorScope } from '../scope'

/** The exercises of a day. A new order shows at once, and until the day is read again. */
export function useExerciseOrder(day: () => TrainingDay) {
  const { plan, reorderExercises } = useDayEditorScope()
  const newOrder = shallowRef<readonly string[]>([])
  let saving = Promise.resolve()
  let unsaved = 0

  const entries = computed(() => {
    const stored = day().exercises.toSorted(compareByOrderThenId)
    return reorderByIds(stored, newOrder.value) ?? stored
  })
  watch(
    () => day().exercises,
    () => {
      if (unsaved === 0) newOrder.value = []
    },
  )

  /** One order after another: each names all exercises, so the last one must arrive last. */
  function reorder(orderedEntryIds: string[]): void {
    const change = { programId: plan.value.id, dayId: day().id, orderedEntryIds }
    newOrder.value = orderedEntryIds
    unsaved++
    saving = saving
      .then(() => reorderExercises.mutateAsync(change))
      .then(
        () => undefined,
        () => {
          if (newOrder.value === orderedEntryIds) newOrder.value = []
        },
      )
      .finally(() => unsaved--)
  }

  return { entries, reorder }
}
