import { toValue, type MaybeRefOrGetter } from 'vue'

import { useQueryById, useWrite, type RecordId } from '@/core/queryHooks'
import { queryKeys } from '@/core/queryKeys'
import type { NewBodyWeight, NewProgressPhoto } from '@/domain/progress'

import { progressApi } from './api'

/** The client's zone and date, for screens whose answers age with the day. */
type QueryScope = MaybeRefOrGetter<string | null | undefined>

const ALL_PROGRESS = ['progress']

export const useBodyWeights = (clientId: RecordId, queryScope?: QueryScope) =>
  useQueryById(
    clientId,
    (id) => queryKeys.progress.weights(id, toValue(queryScope)),
    progressApi.getWeights,
  )

export const useWeightTrend = (clientId: RecordId, queryScope?: QueryScope) =>
  useQueryById(
    clientId,
    (id) => queryKeys.progress.weightTrend(id, toValue(queryScope)),
    progressApi.getWeightTrend,
  )

export const useWeightMovingAverage = (clientId: RecordId, queryScope?: QueryScope) =>
  useQueryById(
    clientId,
    (id) => queryKeys.progress.weightAverage(id, toValue(queryScope)),
    progressApi.getMovingAverage,
  )

export const useProgressPhotos = (clientId: RecordId) =>
  useQueryById(clientId, queryKeys.progress.photos, (id) => progressApi.getPhotos(id))

export const useRecordWeight = () =>
  useWrite(
    (weight: NewBodyWeight) => progressApi.recordWeight(weight),
    ({ clientId }) => [
      queryKeys.progress.weights(clientId),
      queryKeys.progress.weightTrend(clientId),
      queryKeys.progress.weightAverage(clientId),
    ],
  )

export const useUploadProgressPhoto = () =>
  useWrite(
    (photo: NewProgressPhoto) => progressApi.uploadPhoto(photo),
    ({ clientId }) => [queryKeys.progress.photos(clientId)],
  )

export const useDeleteProgressPhoto = () => useWrite(progressApi.deletePhoto, () => [ALL_PROGRESS])
