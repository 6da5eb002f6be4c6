import { toValue, type MaybeRefOrGetter } from 'vue'

import { deleteSurely } from '@/core/lostAnswers'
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
    'Не удалось записать вес',
  )

export const useUploadProgressPhoto = () =>
  useWrite(
    (photo: NewProgressPhoto) => progressApi.uploadPhoto(photo),
    ({ clientId }) => [queryKeys.progress.photos(clientId)],
  )

export const useDeleteProgressPhoto = (clientId: MaybeRefOrGetter<string>) =>
  useWrite(
    (id: string) => {
      const owner = toValue(clientId)
      const list = () => progressApi.getPhotos(owner)
      return deleteSurely(id, () => progressApi.deletePhoto(id), list)
    },
    () => [ALL_PROGRESS],
    'Не удалось удалить фото',
  )
