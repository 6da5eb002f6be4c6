/*
 * Connects the progress endpoints to the query cache. Reads go through `useQueryById` with a key
 * built from the client's id, and writes through `useWrite` with the list of keys that are stale
 * afterwards. The weight reads also put an optional scope into their key, so a changed scope leads
 * to another cache entry. Writes differ in how a lost answer is settled: a weight is looked up in
 * the client's list, an upload searches for its own photo, and a deletion is sent again.
 */
import { toValue, type MaybeRefOrGetter } from 'vue'

import { createOnce } from '@/core/lostAnswers'
import { useQueryById, useWrite, type RecordId } from '@/core/queryHooks'
import { queryKeys } from '@/core/queryKeys'
import type { NewBodyWeight, NewProgressPhoto } from '@/domain/progress'

import { progressApi } from './api'
import { isRecorded } from './bodyWeight'

/** The client's time zone and date, for screens that must reload when the date changes. */
type QueryScope = MaybeRefOrGetter<string | null | undefined>

/**
 * A prefix for vue-query's matching, which covers each key that begins with 'progress'.
 */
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
  useWrite({
    write: (weight: NewBodyWeight) => progressApi.recordWeight(weight),
    // Fetches the list anew instead of using cached weights, which can't show whether the lost
    // request was carried out.
    wasDone: async (weight) => isRecorded(weight, await progressApi.getWeights(weight.clientId)),
    listStale: ({ clientId }) => [
      queryKeys.progress.weights(clientId),
      queryKeys.progress.weightTrend(clientId),
      queryKeys.progress.weightAverage(clientId),
      queryKeys.analytics.data(),
    ],
    failure: 'Не удалось записать вес',
  })

/**
 * Saves a photo exactly once: after a lost answer it is first searched for by its file, since there may be
 * other photos of the same pose and day.
 */
export const useUploadProgressPhoto = () =>
  useWrite({
    write: createOnce<NewProgressPhoto, null, unknown>({
      toKey: ({ url: storageKey }) => storageKey,
      // `find` takes all it needs from the photo itself, so there is nothing to remember.
      remember: () => null,
      send: (photo) => progressApi.uploadPhoto(photo),
      // The stored url only has to contain the storage key. Pose and date must match too, so the
      // same file saved for another pose isn't taken for this photo. The result is undefined if
      // nothing matches.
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
    ifLost: 'looksItself',
    listStale: ({ clientId }) => [queryKeys.progress.photos(clientId)],
    failure: null,
  })

export const useDeleteProgressPhoto = () =>
  useWrite({
    write: progressApi.deletePhoto,
    ifLost: 'sendAgain',
    // Names no client, so the whole prefix goes stale and not just one client's photos.
    listStale: () => [ALL_PROGRESS],
    failure: 'Не удалось удалить фото',
  })
