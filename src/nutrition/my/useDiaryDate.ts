import { useMutationObserver } from '@vueuse/core'
import { computed, shallowRef, watch } from 'vue'
import { useRoute, useRouter } from 'vue-router'

import { addDaysToDate, useToday, type LocalDate } from '@/core/dates'
import { clampDiaryDate, MAX_DIARY_DAYS_AHEAD } from '@/domain/foodDiary'
import { OPEN_DIALOG } from '@/ui/dialogArbitration'

/**
 * The date in the page's address. Without one it is today, also after midnight. A planned day follows the
 * calendar once it has come. `isAdding`: food is being added, also while the next dialog for it is loading.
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

  function show(day: LocalDate): void {
    const { date: _, ...query } = route.query
    void router.replace({
      query: day === today.value ? query : { ...query, date: day },
      state: { plannedDate: day > today.value ? day : null },
      force: true, // the address may be the same
    })
  }
  const date = computed({ get: () => clampDiaryDate(route.query.date, today.value), set: show })

  /**
   * The history remembers that the day was ahead, since phones reload pages. After a sign-in it doesn't, so
   * the address must not name today either.
   */
  function followPlan(): void {
    const isAhead = date.value > today.value
    const wasAhead = router.options.history.state.plannedDate === date.value
    const isNamed = route.query.date === today.value
    if (isAhead !== wasAhead || isNamed) show(isAhead ? date.value : today.value)
  }
  watch([today, date], followPlan, { immediate: true })

  const maxDate = computed(() => addDaysToDate(today.value, MAX_DIARY_DAYS_AHEAD))

  return { today, date, maxDate }
}
