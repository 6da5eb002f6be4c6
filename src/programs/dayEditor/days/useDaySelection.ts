import { computed, shallowRef, type ComputedRef, type Ref } from 'vue'

import { compareByOrderThenId } from '@/domain/order'
import type { ProgramPlan, TrainingDay } from '@/domain/program'

import { finishEditing } from '../../prescription/openPrescriptions'

/**
 * One of the plan's days is always selected: the first existing one of the requested ids, else the former
 * selection, else the first day.
 */
export function useDaySelection(plan: Ref<ProgramPlan>) {
  const days = computed(() => plan.value.trainingDays.toSorted(compareByOrderThenId))
  const wantedIds = shallowRef<readonly string[]>([])

  const selectedDay: ComputedRef<TrainingDay | undefined> = computed<TrainingDay | undefined>(
    (former) => {
      const [found] = [...wantedIds.value, former?.id].flatMap(
        (id) => days.value.find((day) => day.id === id) ?? [],
      )
      return found ?? days.value[0]
    },
  )

  const select = (...dayIds: string[]): void => void (wantedIds.value = dayIds)

  /** Selects another day after typed values were saved. */
  async function show(dayId: string): Promise<void> {
    if (await finishEditing()) select(dayId)
  }

  return { days, selectedDay, select, show }
}
