import { computed, ref, watch, type ComputedRef, type Ref } from 'vue'

import { compareByOrderThenId } from '@/domain/order'
import type { ProgramPlan, TrainingDay } from '@/domain/program'

export interface DaySelection {
  days: ComputedRef<TrainingDay[]>
  selectedId: Ref<string | null>
  selectedDay: ComputedRef<TrainingDay | undefined>
}

/** There is always a selected day, as long as there are any. */
export function useDaySelection(plan: Ref<ProgramPlan>): DaySelection {
  const days = computed(() => plan.value.trainingDays.toSorted(compareByOrderThenId))
  const selectedId = ref<string | null>(null)
  const selectedDay = computed(() => days.value.find(({ id }) => id === selectedId.value))

  watch(
    days,
    ([first]) => {
      if (!selectedDay.value) selectedId.value = first?.id ?? null
    },
    { immediate: true },
  )
  return { days, selectedId, selectedDay }
}
