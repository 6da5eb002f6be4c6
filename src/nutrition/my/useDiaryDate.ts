import { useIntervalFn } from '@vueuse/core'
import { computed, shallowRef, watch } from 'vue'
import { useRoute, useRouter } from 'vue-router'

import { addDaysToDate, useToday, type LocalDate } from '@/core/dates'
import { clampDiaryDate, MAX_DIARY_DAYS_AHEAD } from '@/domain/foodDiary'
import { hasForeignOpenDialog } from '@/ui/dialogArbitration'

const MINUTE = 60_000

/** The date in the page's address. Without one it is today, also after midnight. */
export function useDiaryDate() {
  const route = useRoute()
  const router = useRouter()
  const { today: calendarDay } = useToday()
  const today = shallowRef(calendarDay.value)

  /** The new day waits until open dialogs, which belong to the old one, are closed. */
  function goOn(): void {
    if (!hasForeignOpenDialog()) today.value = calendarDay.value
  }
  watch(calendarDay, goOn)
  useIntervalFn(goOn, MINUTE)

  const date = computed({
    get: () => clampDiaryDate(route.query.date, today.value),
    set(day: LocalDate) {
      const { date: _, ...query } = route.query
      void router.replace({ query: day === today.value ? query : { ...query, date: day } })
    },
  })
  const maxDate = computed(() => addDaysToDate(today.value, MAX_DIARY_DAYS_AHEAD))

  return { today, date, maxDate }
}
