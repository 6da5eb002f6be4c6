import { useMutationObserver } from '@vueuse/core'
import { computed, shallowRef, watch } from 'vue'
import { useRoute, useRouter } from 'vue-router'

import { addDaysToDate, useToday, type LocalDate } from '@/core/dates'
import { clampDiaryDate, MAX_DIARY_DAYS_AHEAD } from '@/domain/foodDiary'
import { OPEN_DIALOG } from '@/ui/dialogArbitration'

/**
 * The date in the page's address. Without one it is today, also after midnight. `isAdding`: food is being
 * added, also while the next dialog for it is loading.
 */
export function useDiaryDate(isAdding: () => boolean) {
  const route = useRoute()
  const router = useRouter()
  const { today: calendarDay } = useToday()
  const today = shallowRef(calendarDay.value)

  /** The new day waits until open dialogs, which belong to the old one, are closed. */
  function goOn(): void {
    if (!isAdding() && !document.querySelector(OPEN_DIALOG)) today.value = calendarDay.value
  }
  watch([calendarDay, isAdding], goOn)
  const waitedFor = computed(() => (today.value === calendarDay.value ? null : document.body))
  useMutationObserver(waitedFor, goOn, {
    childList: true,
    subtree: true,
    attributeFilter: ['data-state'],
  })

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
