/*
 * Reads the client's daily target and the steps of a single day, and records new steps. Reading
 * and writing meet in one cache entry: its key has the same day as both ends of the range, and a
 * finished write stores its result there. The steps queries and the dashboard are then named as
 * stale.
 */
import { useQuery, useQueryClient } from '@tanstack/vue-query'
import { computed, toValue, type MaybeRefOrGetter, type Ref } from 'vue'

import type { LocalDate } from '@/core/dates'
import { apiClient, readJson, readJsonOrNull, readList } from '@/core/http'
import { sendSurely } from '@/core/lostAnswers'
import { refreshSoon, useWrite } from '@/core/queryHooks'
import { queryKeys } from '@/core/queryKeys'
import type { DailyStepsEntry, DailyTarget } from '@/domain/progress'

const { my } = queryKeys
/**
 * Vue Query matches keys by their beginning, so this short key covers each longer one that starts
 * with it, whatever the days.
 */
const ALL_DAILY_STEPS = [...my.all(), 'daily-steps']

export interface NewDailySteps {
  stepsCount: number
  recordedDate: LocalDate
}

export const dailyTargetApi = {
  /** Null if the trainer has set no target. */
  getMyDailyTarget: (): Promise<DailyTarget | null> =>
    readJsonOrNull(apiClient.get('my/daily-target')),

  recordMySteps: (steps: NewDailySteps): Promise<DailyStepsEntry> =>
    readJson(apiClient.post('my/daily-steps', { json: steps })),

  getMyStepsOn: (date: LocalDate): Promise<DailyStepsEntry[]> =>
    readList(apiClient.get('my/daily-steps', { searchParams: { from: date, to: date } })),
}

interface Answer {
  isFetching: Ref<boolean>
  isFetched: Ref<boolean>
}

/** True while the first answer is loading, so that a placeholder is needed. */
const isAwaited = ({ isFetching, isFetched }: Answer) =>
  computed(() => isFetching.value && !isFetched.value)

export function useMyDailyTarget() {
  const query = useQuery({
    queryKey: my.dailyTarget(),
    queryFn: dailyTargetApi.getMyDailyTarget,
    refetchInterval: refreshSoon(false),
  })
  return { target: query.data, isAwaited: isAwaited(query) }
}

export const toStepsQuery = (day: LocalDate) => ({
  queryKey: my.dailySteps(day, day),
  queryFn: () => dailyTargetApi.getMyStepsOn(day),
})

export function useMyStepsOn(date: MaybeRefOrGetter<LocalDate>) {
  // The options are a getter, so a change of a reactive date changes the key and loads the other
  // day.
  const query = useQuery(() => ({
    ...toStepsQuery(toValue(date)),
    refetchInterval: refreshSoon(false),
  }))
  return {
    entry: computed(() => query.data.value?.[0]),
    /** False while nobody knows whether steps were recorded. */
    isKnown: computed(() => query.data.value !== undefined),
    isAwaited: isAwaited(query),
  }
}

export function useRecordMySteps() {
  const queryClient = useQueryClient()
  return useWrite({
    write: async (steps: NewDailySteps) => {
      const { stepsCount, recordedDate: date } = steps
      // Both callbacks below assign this, so the cache gets the entry from the post's answer or
      // from the reading back.
      let stored: DailyStepsEntry[] = []
      // The second callback tells by reading whether the steps have arrived: after sending 8000, a
      // stored 8000 gives true, while 7500 or an empty list gives false.
      await sendSurely(
        async () => (stored = [await dailyTargetApi.recordMySteps(steps)]),
        async () => {
          stored = await dailyTargetApi.getMyStepsOn(date)
          return stored[0]?.stepsCount === stepsCount
        },
      )
      // Update the cache at once: on a slow connection the card would keep showing the old number.
      queryClient.setQueryData(my.dailySteps(date, date), stored)
    },
    ifLost: 'looksItself',
    listStale: () => [ALL_DAILY_STEPS, my.dashboard()],
    failure: 'Не удалось записать шаги',
  })
}
