import { computed, shallowRef, type ComputedRef, type Ref } from 'vue'

import { compareByOrderThenId } from '@/domain/order'
import type { ProgramPlan, TrainingDay } from '@/domain/program'

const findDay = (days: readonly TrainingDay[], id?: string) => days.find((day) => day.id === id)

/**
 * As long as there are days, one is selected: the one that was asked for, and until it is there, or
 * when it has gone, the one before or the first.
 */
export function useDaySelection(plan: Ref<ProgramPlan>) {
  const days = computed(() => plan.value.trainingDays.toSorted(compareByOrderThenId))
  const wantedId = shallowRef<string>()
  const selectedDay: ComputedRef<TrainingDay | undefined> = computed<TrainingDay | undefined>(
    (former) =>
      findDay(days.value, wantedId.value) ?? findDay(days.value, former?.id) ?? days.value[0],
  )
  return { days, selectedDay, select: (dayId: string) => (wantedId.value = dayId) }
}
