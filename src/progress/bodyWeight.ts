import { useQueryClient } from '@tanstack/vue-query'

import { useToday } from '@/core/dates'
import { sendSurely } from '@/core/lostAnswers'
import { useWrite } from '@/core/queryHooks'
import { queryKeys } from '@/core/queryKeys'
import type { DashboardSummary } from '@/domain/clientHome'
import type { OwnBodyWeight } from '@/domain/progress'

import { getMyWeights, recordMyWeight } from './my/api'
import { CLIENT_PATHS, type OwnProgressPaths } from './my/paths'

const { my } = queryKeys

/** Records a weight; repeating it after a lost answer is safe, as there is one weight per day. */
export const recordSurely = (
  weighing: OwnBodyWeight,
  send: () => Promise<unknown>,
  read: () => Promise<readonly OwnBodyWeight[]>,
): Promise<void> =>
  sendSurely(send, read, (weights) =>
    weights.some(
      ({ recordedDate, weight }) =>
        recordedDate === weighing.recordedDate && weight === weighing.weight,
    ),
  )

export const recordWeight = (paths: OwnProgressPaths, weighing: OwnBodyWeight): Promise<void> =>
  recordSurely(
    weighing,
    () => recordMyWeight(paths, weighing),
    () => getMyWeights(paths),
  )

export function useRecordBodyWeight(failure = 'Не удалось записать вес') {
  const queryClient = useQueryClient()
  const { today, queryScope } = useToday()

  /** Updates the cached home page at once: on a slow connection it would keep showing the old weight. */
  function showWeightOfToday(weight: number): void {
    queryClient.setQueryData<DashboardSummary>(my.dashboard(queryScope.value), (summary) => {
      const unknownTrend = { trend: null, weeklyChange: null }
      const currentWeight = { ...unknownTrend, ...summary?.currentWeight, currentWeight: weight }
      return summary && { ...summary, currentWeight }
    })
  }

  return useWrite(
    async (weighing: OwnBodyWeight) => {
      await recordWeight(CLIENT_PATHS, weighing)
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
