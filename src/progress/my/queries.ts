/*
 * Provides the query and write hooks for a person's own progress. A scope supplies matching keys
 * and paths, so the same hook serves different areas without mixing their cached answers. Weights,
 * their trend and measurements go through useAnswerOfToday, which ties the key to the current day;
 * the other reads have keys without it.
 */
import { useQuery, type QueryKey } from '@tanstack/vue-query'

import { useToday } from '@/core/dates'
import { useQueryById, useWrite, type RecordId } from '@/core/queryHooks'
import { queryKeys } from '@/core/queryKeys'
import { withEarlierDay } from '@/core/withEarlierDay'
import type { OwnMeasurements } from '@/domain/progress'
import { recordOnce } from '@/measurements/recordOnce'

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
import { clientScope, type OwnProgressScope } from './scope'

const FIVE_MINUTES = 300_000

/** A query whose key contains the date. Without a connection, yesterday's answer is shown on a new day. */
function useAnswerOfToday<Data>(
  toKey: (queryScope?: string) => QueryKey,
  read: () => Promise<Data>,
) {
  const { queryScope } = useToday()
  // Passed as a function so that the key follows queryScope: when that changes, the query moves on
  // to a new key and reads again.
  const query = useQuery(() => ({
    queryKey: toKey(queryScope.value),
    queryFn: read,
    staleTime: FIVE_MINUTES,
  }))
  // Called without a scope, toKey gives the key without its date part, from which an answer of an
  // earlier day can be found.
  return withEarlierDay(query, toKey())
}

export const useMyWeights = ({ keys, paths }: OwnProgressScope) =>
  useAnswerOfToday(keys.weights, () => getMyWeights(paths))

export const useMyWeightTrend = ({ keys, paths }: OwnProgressScope) =>
  useAnswerOfToday(keys.weightTrend, () => getMyWeightTrend(paths))

export const useMyMeasurements = ({ keys, paths }: OwnProgressScope) =>
  useAnswerOfToday(keys.measurements, () => getMyMeasurements(paths))

export const useMyProgressPhotos = () =>
  useQuery({ queryKey: queryKeys.my.photos(), queryFn: getMyPhotos, staleTime: FIVE_MINUTES })

export const useMyStrengthExercises = ({ keys, paths }: OwnProgressScope) =>
  useQuery({
    queryKey: keys.strengthExercises(),
    // Counts as fresh for ten minutes, twice as long as the other lists here.
    queryFn: () => getMyStrengthExercises(paths),
    staleTime: 2 * FIVE_MINUTES,
  })

export const useMyStrengthProgress = ({ keys, paths }: OwnProgressScope, exerciseId: RecordId) =>
  useQueryById(exerciseId, keys.strengthProgress, (id) => getMyStrengthProgress(paths, id))

/**
 * recordOnce gets both the write and a way to read the list, so a set whose answer was lost can be
 * looked up instead of being sent twice.
 */
export const useRecordMyMeasurements = (
  { paths, measuredKeys }: OwnProgressScope,
  failure: string,
) =>
  useWrite({
    write: recordOnce(
      (measurements: OwnMeasurements) => recordMyMeasurements(paths, measurements),
      () => getMyMeasurements(paths),
    ),
    ifLost: 'looksItself',
    listStale: () => measuredKeys,
    failure,
  })

export const useDeleteMyMeasurement = () =>
  useWrite({
    write: deleteMyMeasurement,
    ifLost: 'sendAgain',
    // Fixed to the client scope, because deleteMyMeasurement has a fixed path as well.
    listStale: () => clientScope.measuredKeys,
    failure: 'Не удалось удалить замер',
  })
