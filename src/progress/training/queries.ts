/*
 * Wraps the training requests in reactive queries. Options are built inside a getter, so vue-query
 * builds them again when a ref or getter read there changes, and a new exercise or client gets its
 * own key and request. A query stays disabled until the ids it needs are known. Mode, ids and
 * window are part of the key, which keeps the data of different viewers and clients apart.
 */
import { keepPreviousData, useQuery } from '@tanstack/vue-query'
import { toValue, type MaybeRefOrGetter } from 'vue'

import type { RecordId } from '@/core/queryHooks'
import { queryKeys } from '@/core/queryKeys'
import type { ProgressViewMode } from '@/domain/exerciseProgress'

import { cardioProgressApi, mobilityComplianceApi } from './api'
import { VIEWERS } from './viewers'

const { progress } = queryKeys

/**
 * False only if the viewer must name a client and the id is missing or empty; 'self' passes
 * without an id.
 */
const isNamed = (mode: ProgressViewMode, clientId: string | undefined): boolean =>
  !VIEWERS[mode].namesClient || Boolean(clientId)

export const useCardioExercises = (mode: ProgressViewMode, clientId?: RecordId) =>
  useQuery(() => {
    // Turns null into undefined, the only empty value that the key and the request accept here.
    const id = toValue(clientId) ?? undefined
    return {
      queryKey: progress.cardioExercises(mode, id),
      queryFn: () => cardioProgressApi.getExercises(mode, id),
      enabled: isNamed(mode, id),
    }
  })

/** Keeps the previous exercise's data while the next one is loading; then `isPlaceholderData` is true. */
export const useCardioProgress = (
  mode: ProgressViewMode,
  exerciseId: MaybeRefOrGetter<string>,
  clientId?: RecordId,
) =>
  useQuery(() => {
    // Both values are read once, so that the key, the request and `enabled` agree on the same
    // exercise and client. An empty exercise id means that none is chosen yet, and nothing is
    // requested.
    const [exercise, id] = [toValue(exerciseId), toValue(clientId) ?? undefined]
    return {
      queryKey: progress.cardioProgress(mode, exercise, id),
      queryFn: () => cardioProgressApi.getProgress(mode, exercise, id),
      enabled: exercise !== '' && isNamed(mode, id),
      placeholderData: keepPreviousData,
    }
  })

export const useCardioRecords = (
  mode: ProgressViewMode,
  exerciseId: MaybeRefOrGetter<string>,
  clientId?: RecordId,
) =>
  useQuery(() => {
    const [exercise, id] = [toValue(exerciseId), toValue(clientId) ?? undefined]
    // Unlike the progress query, this one keeps no previous data, so one exercise's records are
    // never shown under another.
    return {
      queryKey: progress.cardioRecords(mode, exercise, id),
      queryFn: () => cardioProgressApi.getRecords(mode, exercise, id),
      enabled: exercise !== '' && isNamed(mode, id),
    }
  })

export const useMobilityCompliance = (
  mode: ProgressViewMode,
  clientId?: RecordId,
  days: MaybeRefOrGetter<number> = 30,
) =>
  useQuery(() => {
    // The window is part of the key as well, so 30 and 90 days are cached separately.
    const [id, window] = [toValue(clientId) ?? undefined, toValue(days)]
    return {
      queryKey: progress.mobilityCompliance(mode, id, window),
      queryFn: () => mobilityComplianceApi.get(mode, id, window),
      enabled: isNamed(mode, id),
    }
  })
