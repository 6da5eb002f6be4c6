import { useQueryClient } from '@tanstack/vue-query'
import { toValue, type MaybeRefOrGetter } from 'vue'

import { createOnce, deleteSurely } from '@/core/lostAnswers'
import { useQueryById, useWrite, type RecordId } from '@/core/queryHooks'
import { queryKeys } from '@/core/queryKeys'
import type { NewBodyWeight, NewProgressPhoto, ProgressPhoto } from '@/domain/progress'

import { progressApi } from './api'
import { recordSurely } from './bodyWeight'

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

/** A photo whose answer was lost is looked for before it can be saved a second time. */
export function useUploadProgressPhoto() {
  const queryClient = useQueryClient()
  const { photos } = queryKeys.progress
  const savePhoto = createOnce({
    toKey: ({ url }: NewProgressPhoto) => url,
    remember: ({ clientId }) =>
      queryClient.getQueryData<ProgressPhoto[]>(photos(clientId))?.map(({ id }) => id),
    send: progressApi.uploadPhoto,
    async find({ clientId, poseId, photoDate }, idsBefore) {
      const saved = idsBefore && (await progressApi.getPhotos(clientId))
      return saved?.find(
        (photo) =>
          photo.poseId === poseId &&
          photo.photoDate === photoDate &&
          !idsBefore?.includes(photo.id),
      )?.id
    },
  })
  return useWrite(savePhoto, ({ clientId }) => [photos(clientId)], null)
}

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
