import { computed, shallowRef, type ComputedRef, type Ref } from 'vue'

import { compareByOrderThenId } from '@/domain/order'
import type { ProgramPlan, TrainingDay } from '@/domain/program'

import { finishEditing } from '../../prescription/openPrescriptions'

/**
 * As long as there are days, one is selected: the one that was asked for, and until it is there, or
 * when it has gone, the one named in its place, the one before or the first.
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

  /** The trainer looks at another day. */
  async function show(dayId: string): Promise<void> {
    if (await finishEditing()) select(dayId)
  }

  return { days, selectedDay, select, show }
}
