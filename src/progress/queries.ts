import { toValue, type MaybeRefOrGetter } from 'vue'

import { createOnce, deleteSurely } from '@/core/lostAnswers'
import { useQueryById, useWrite, type RecordId } from '@/core/queryHooks'
import { queryKeys } from '@/core/queryKeys'
import type { NewBodyWeight, NewProgressPhoto } from '@/domain/progress'

import { progressApi } from './api'
import { recordSurely } from './bodyWeight'

/** The client's time zone and date, for screens that must reload when the date changes. */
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
  useQueryById(clientId, queryKeys.progress.photos, progressApi.getPhotos)

export const useRecordWeight = () =>
  useWrite(
    (weight: NewBodyWeight) =>
      recordSurely(
        weight,
        () => progressApi.recordWeight(weight),
        () => progressApi.getWeights(weight.clientId),
      ),
    ({ clientId }) => [
      queryKeys.progress.weights(clientId),
      queryKeys.progress.weightTrend(clientId),
      queryKeys.progress.weightAverage(clientId),
      queryKeys.analytics.data(),
    ],
    'Не удалось записать вес',
  )

/**
 * Saves a photo exactly once: after a lost answer it is first searched for by its file, since there may be
 * other photos of the same pose and day.
 */
export const useUploadProgressPhoto = () =>
  useWrite(
    createOnce({
      toKey: ({ url: storageKey }: NewProgressPhoto) => storageKey,
      remember: () => null,
      send: (photo) => progressApi.uploadPhoto(photo),
      async find({ clientId, url: storageKey, poseId, photoDate }) {
        const photos = await progressApi.getPhotos(clientId)
        return photos.find(
          (photo) =>
            photo.url.includes(storageKey) &&
            photo.poseId === poseId &&
            photo.photoDate === photoDate,
        )?.id
      },
    }),
    ({ clientId }) => [queryKeys.progress.photos(clientId)],
    null,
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
