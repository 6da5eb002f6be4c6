import { useQuery, type QueryKey } from '@tanstack/vue-query'

import { useToday } from '@/core/dates'
import { deleteSurely } from '@/core/lostAnswers'
import { useQueryById, useWrite, type RecordId } from '@/core/queryHooks'
import { queryKeys } from '@/core/queryKeys'
import { withEarlierDay } from '@/core/withEarlierDay'
import type { OwnMeasurements } from '@/domain/progress'

import {
  deleteMyMeasurement,
  getMyMeasurements,
  getMyPhotos,
  getMyStrengthExercises,
  getMyStrengthProgress,
  getMyWeights,
  getMyWeightTrend,
  recordMyMeasurements,
} from './api'

const { my } = queryKeys
const FIVE_MINUTES = 300_000

/** The next morning without a connection, yesterday's answer is still there. */
function useAnswerOfToday<Data>(
  toKey: (queryScope?: string) => QueryKey,
  read: () => Promise<Data>,
) {
  const { queryScope } = useToday()
  const query = useQuery(() => ({
    queryKey: toKey(queryScope.value),
    queryFn: read,
    staleTime: FIVE_MINUTES,
  }))
  return withEarlierDay(query, toKey())
}

export const useMyWeights = () => useAnswerOfToday(my.weights, getMyWeights)
export const useMyWeightTrend = () => useAnswerOfToday(my.weightTrend, getMyWeightTrend)
export const useMyMeasurements = () => useAnswerOfToday(my.measurements, getMyMeasurements)

export const useMyProgressPhotos = () =>
  useQuery({ queryKey: my.photos(), queryFn: getMyPhotos, staleTime: FIVE_MINUTES })

export const useMyStrengthExercises = () =>
  useQuery({
    queryKey: my.strengthExercises(),
    queryFn: getMyStrengthExercises,
    staleTime: 2 * FIVE_MINUTES,
  })

export const useMyStrengthProgress = (exerciseId: RecordId) =>
  useQueryById(exerciseId, my.strengthProgress, getMyStrengthProgress)

const listStaleKeys = () => [my.measurements(), my.dashboard()]

export const useRecordMyMeasurements = () =>
  useWrite(
    (measurements: OwnMeasurements) => recordMyMeasurements(measurements),
    listStaleKeys,
    'Не удалось записать замеры',
  )

export const useDeleteMyMeasurement = () =>
  useWrite(
    (id: string) => deleteSurely(id, () => deleteMyMeasurement(id), getMyMeasurements),
    listStaleKeys,
    'Не удалось удалить замер',
  )
