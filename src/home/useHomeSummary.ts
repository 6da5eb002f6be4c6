import { useQueryClient } from '@tanstack/vue-query'
import { useTimeout } from '@vueuse/core'
import { computed, watch } from 'vue'

import { formatDateInTimeZone, useToday } from '@/core/dates'
import { invalidate } from '@/core/queryHooks'
import { queryKeys } from '@/core/queryKeys'
import { useLastKnown } from '@/core/useLastKnown'
import { useMyNotificationCenter } from '@/notifications/clientQueries'
import { useTodaysWorkout } from '@/workout/todaysWorkout'

import { useMyDashboard } from './dashboard'
import { carryOver, type HomeSummary } from './earlierDay'
import { withRecorded } from './withRecorded'

const SECOND = 1000

/**
 * Calls `onChange` when the tasks in the notifications change. These are reloaded more often than the home
 * page, and so contain new check-ins earlier.
 */
function useNewTasks(onChange: () => void): void {
  const { data: center } = useMyNotificationCenter()
  watch(
    () => center.value?.actions.map(({ id }) => id).join(),
    (_now, before) => {
      if (before !== undefined) onChange()
    },
  )
}

/** The client's day; until the service's answer is loaded, a summary derived from an earlier day. */
export function useHomeSummary() {
  const { today, timeZone } = useToday()
  const { data, isError, isPaused, errorUpdateCount, isFetching, refetch } = useMyDashboard()

  const queryClient = useQueryClient()
  useNewTasks(() => invalidate(queryClient, [queryKeys.my.dashboard()]))

  const isSlow = useTimeout(SECOND)
  const isWanted = computed(() => isPaused.value || isSlow.value)
  const lastKnown = useLastKnown(
    { data, isPaused: isWanted, errorUpdateCount },
    queryKeys.my.dashboard(),
  )
  const { planned, recorded, trainedDates, isTrainingDay } = useTodaysWorkout(
    () => data.value !== undefined || Boolean(lastKnown.value),
  )
  const isSearchOver = useTimeout(2 * SECOND)

  /** The derived summary; undefined while the device's storage is read, null if it has none. */
  const carried = computed(() => {
    if (!lastKnown.value) return lastKnown.value
    // Wait for the workout: its card is at the top and would shift the others when it appears later.
    if (planned.value === undefined && !isSearchOver.value) return undefined
    const { data: summary, updatedAt } = lastKnown.value
    const date = formatDateInTimeZone(new Date(updatedAt), timeZone.value)
    return carryOver({ date, summary }, today.value, planned.value, isTrainingDay.value)
  })
  const wasDeviceAsked = computed(() => carried.value !== undefined)
  const isMissing = computed(() => isPaused.value || errorUpdateCount.value > 0)

  const summary = computed((): HomeSummary | undefined => {
    const told = data.value ?? carried.value
    const known = { workout: recorded.value, trainedDates: trainedDates.value }
    return told ? withRecorded(told, known, today.value) : undefined
  })

  return {
    data: summary,
    isError: computed(() => isError.value || (data.value === undefined && isMissing.value)),
    isPaused: computed(() => isPaused.value && wasDeviceAsked.value),
    errorUpdateCount: computed(() => (wasDeviceAsked.value ? errorUpdateCount.value : 0)),
    isFetching,
    refetch,
  }
}
