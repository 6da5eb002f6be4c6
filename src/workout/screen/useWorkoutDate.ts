import { computed, ref, watch, type ComputedRef, type Ref } from 'vue'
import { useRoute, useRouter } from 'vue-router'

import { formatLocalDate, parseLocalDate, useToday, type LocalDate } from '@/core/dates'

function readDate(given: unknown): LocalDate | null {
  const [date] = [given].flat()
  const isDate = typeof date === 'string' && formatLocalDate(parseLocalDate(date)) === date
  return isDate ? date : null
}

/**
 * The day that a workout belongs to: the one on which it was opened, which then stands in the
 * address. Neither midnight nor a reload splits it. Undefined as long as nobody knows which day it is
 * for the athlete.
 */
export function useWorkoutDate(
  today: Readonly<Ref<LocalDate | undefined>> = useToday().today,
): ComputedRef<LocalDate | undefined> {
  const route = useRoute()
  const router = useRouter()
  const openedOn = ref(today.value)
  watch(
    () => openedOn.value ?? today.value,
    (date) => {
      openedOn.value = date
      if (!date || readDate(route.query.date)) return
      void router.replace({ query: { ...route.query, date } })
    },
    { immediate: true },
  )
  return computed(() => readDate(route.query.date) ?? openedOn.value)
}
