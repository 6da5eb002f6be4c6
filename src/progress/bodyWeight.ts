import { useQueryClient } from '@tanstack/vue-query'

import { useToday } from '@/core/dates'
import { useWrite } from '@/core/queryHooks'
import { queryKeys } from '@/core/queryKeys'
import type { DashboardSummary } from '@/domain/clientHome'
import type { OwnBodyWeight } from '@/domain/progress'

import { recordMyWeight } from './my/api'
import { CLIENT_PATHS } from './my/paths'

const { my } = queryKeys

export function useRecordBodyWeight(failure = 'Не удалось записать вес') {
  const queryClient = useQueryClient()
  const { today, queryScope } = useToday()

  /** On a slow line the card would go on showing the old figure for a while. */
  function showWeightOfToday(weight: number): void {
    queryClient.setQueryData<DashboardSummary>(my.dashboard(queryScope.value), (summary) => {
      const unknownTrend = { trend: null, weeklyChange: null }
      const currentWeight = { ...unknownTrend, ...summary?.currentWeight, currentWeight: weight }
      return summary && { ...summary, currentWeight }
    })
  }

  return useWrite(
    async (weighing: OwnBodyWeight) => {
      await recordMyWeight(CLIENT_PATHS, weighing)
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
    failure,
  )
}
