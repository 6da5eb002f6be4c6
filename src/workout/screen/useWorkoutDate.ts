import { computed, type ComputedRef } from 'vue'
import { useRoute, useRouter } from 'vue-router'

import { formatLocalDate, parseLocalDate, useToday, type LocalDate } from '@/core/dates'

function readDate(given: unknown): LocalDate | null {
  const [date] = [given].flat()
  const isDate = typeof date === 'string' && formatLocalDate(parseLocalDate(date)) === date
  return isDate ? date : null
}

/**
 * The day that a workout belongs to: the one on which it was opened, which then stands in the
 * address. Neither midnight nor a reload splits it.
 */
export function useWorkoutDate(): ComputedRef<LocalDate> {
  const route = useRoute()
  const router = useRouter()
  const openedOn = useToday().today.value
  if (!readDate(route.query.date)) {
    void router.replace({ query: { ...route.query, date: openedOn } })
  }
  return computed(() => readDate(route.query.date) ?? openedOn)
}
