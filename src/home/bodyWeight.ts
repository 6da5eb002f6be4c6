/*
 * Records a weighing and settles which trend is shown for a weight. The write posts the weighing
 * first, then puts a figure dated today straight into the cached dashboard, and names the queries
 * that the new weight makes stale.
 */
import { useQueryClient } from '@tanstack/vue-query'

import { useToday, type LocalDate } from '@/core/dates'
import { apiClient, readVoid } from '@/core/http'
import { useWrite } from '@/core/queryHooks'
import { queryKeys } from '@/core/queryKeys'
import type { CurrentWeight, DashboardSummary } from '@/domain/clientHome'

const { my } = queryKeys
const STABLE_KG_PER_WEEK = 0.05

interface Weighing {
  /** Kilograms. */
  weight: number
  recordedDate: LocalDate
}

export function useRecordBodyWeight() {
  const queryClient = useQueryClient()
  const { today, queryScope } = useToday()

  /** On a slow line the card would go on showing the old figure for a while. */
  function showWeightOfToday(weight: number): void {
    // The known trend and weekly change survive, since they are spread over the null defaults.
    // Without a cached summary the updater returns undefined, which leaves the cache as it was.
    queryClient.setQueryData<DashboardSummary>(my.dashboard(queryScope.value), (summary) => {
      const unknownTrend = { trend: null, weeklyChange: null }
      const currentWeight = { ...unknownTrend, ...summary?.currentWeight, currentWeight: weight }
      return summary && { ...summary, currentWeight }
    })
  }

  return useWrite(
    async (weighing: Weighing) => {
      await readVoid(apiClient.post('my/body-weights', { json: weighing }))
      // A weighing entered for another day must not replace the current figure.
      if (weighing.recordedDate === today.value) showWeightOfToday(weighing.weight)
    },
    () => [
      my.weights(),
      my.weightTrend(),
      my.dashboard(),
      my.pendingCheckin(),
      my.notificationCenter(),
      my.checkinSchedules(),
    ],
    'Не удалось записать вес',
  )
}

/** A change too small to be seen counts as none, whatever its direction. */
export function getShownTrend(weight: CurrentWeight | null): CurrentWeight['trend'] {
  // With a trend of "down", -0.04 gives "stable" while -0.05 stays "down".
  if (!weight?.trend || weight.weeklyChange === null) return null
  return Math.abs(weight.weeklyChange) < STABLE_KG_PER_WEEK ? 'stable' : weight.trend
}
