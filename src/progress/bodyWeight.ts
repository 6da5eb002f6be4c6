/*
 * Records a person's own weight and updates what depends on it. The request and the check whether
 * it was done form a pair that is built for given paths, apart from the hook that uses it with the
 * client's paths.
 */
import { useToday } from '@/core/dates'
import { useWrite } from '@/core/queryHooks'
import { queryKeys } from '@/core/queryKeys'
import type { OwnBodyWeight } from '@/domain/progress'
import { useShowWeight } from '@/measurements/sentWeight'

import { getMyWeights, recordMyWeight } from './my/api'
import { CLIENT_PATHS, type OwnProgressPaths } from './my/paths'

const { my } = queryKeys

/**
 * Both date and weight must be equal: another weight on the same day doesn't prove that this one
 * was stored.
 */
export const isRecorded = (sent: OwnBodyWeight, weights: readonly OwnBodyWeight[]): boolean =>
  weights.some(
    ({ recordedDate, weight }) => recordedDate === sent.recordedDate && weight === sent.weight,
  )

/** How to write a person's own weight, and to find out whether that was done. */
export const recordingWeight = (paths: OwnProgressPaths) => ({
  write: (weighing: OwnBodyWeight) => recordMyWeight(paths, weighing),
  // Asks the service for the weights instead of trusting a cached list.
  wasDone: async (weighing: OwnBodyWeight) => isRecorded(weighing, await getMyWeights(paths)),
})

export function useRecordBodyWeight(failure = 'Не удалось записать вес') {
  const { today } = useToday()
  const showWeight = useShowWeight()

  return useWrite({
    ...recordingWeight(CLIENT_PATHS),
    // A weight entered for an earlier day is stored but not shown as the current one.
    whenDone({ recordedDate, weight }) {
      if (recordedDate === today.value) showWeight(weight)
    },
    listStale: () => [
      my.weights(),
      my.weightTrend(),
      my.dashboard(),
      my.pendingCheckin(),
      my.notificationCenter(),
      my.checkinSchedules(),
    ],
    failure,
  })
}
