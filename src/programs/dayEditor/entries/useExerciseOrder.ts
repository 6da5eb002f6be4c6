import { computed, shallowRef, watch } from 'vue'

import { compareByOrderThenId, reorderByIds } from '@/domain/order'
import type { TrainingDay } from '@/domain/program'

import { useDayEditorScope } from '../scope'

interface NewOrder {
  programId: string
  dayId: string
  orderedEntryIds: string[]
}

/** The exercises of a day. A new order shows at once, and until the day is read again. */
export function useExerciseOrder(day: () => TrainingDay) {
  const { plan, reorderExercises } = useDayEditorScope()
  const latest = shallowRef<NewOrder>()
  let saving = Promise.resolve()
  let unsavedCount = 0

  const entries = computed(() => {
    const stored = day().exercises.toSorted(compareByOrderThenId)
    return reorderByIds(stored, latest.value?.orderedEntryIds ?? []) ?? stored
  })
  watch(
    () => day().exercises,
    () => {
      if (unsavedCount === 0) latest.value = undefined
    },
  )

  async function save(order: NewOrder): Promise<void> {
    // Each names all exercises of its day, so that the last one says it all.
    const isOutdated = latest.value !== order && latest.value?.dayId === order.dayId
    if (isOutdated) return
    try {
      await reorderExercises.mutateAsync(order)
    } catch {
      if (latest.value === order) latest.value = undefined
    }
  }

  function reorder(orderedEntryIds: string[]): void {
    const order = { programId: plan.value.id, dayId: day().id, orderedEntryIds }
    latest.value = order
    unsavedCount++
    saving = saving.then(() => save(order)).finally(() => unsavedCount--)
  }

  return { entries, reorder }
}
