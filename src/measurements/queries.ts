/*
 * Connects the measurement requests to the query cache: one hook reads a client's list, the others
 * write and name the cached lists that a write makes stale. The two writes differ in how they
 * treat a lost answer.
 */
import { toValue, type MaybeRefOrGetter } from 'vue'

import { useQueryById, useWrite, type RecordId } from '@/core/queryHooks'
import { queryKeys } from '@/core/queryKeys'
import type { NewMeasurements } from '@/domain/progress'

import { measurementsApi } from './api'
import { recordOnce } from './recordOnce'

/** `scope` contains the client's time zone and date, for screens that must reload when the date changes. */
export const useMeasurements = (
  clientId: RecordId,
  queryScope?: MaybeRefOrGetter<string | null | undefined>,
) =>
  useQueryById(
    clientId,
    (id) => queryKeys.progress.measurements(id, toValue(queryScope)),
    measurementsApi.getMeasurements,
  )

/**
 * Sending the same values twice could store them twice, so `recordOnce` rereads the client's list
 * after a lost answer.
 */
export const useRecordMeasurements = () =>
  useWrite({
    write: recordOnce<NewMeasurements>(measurementsApi.record, ({ clientId }) =>
      measurementsApi.getMeasurements(clientId),
    ),
    ifLost: 'looksItself',
    listStale: ({ clientId }) => [queryKeys.progress.measurements(clientId)],
    failure: 'Не удалось записать замеры',
  })

export const useDeleteMeasurements = () =>
  useWrite({
    write: measurementsApi.delete,
    ifLost: 'sendAgain',
    // Only the measurement's id is given here, not its client, so the stale key is the general one
    // for progress.
    listStale: () => [['progress']],
    failure: 'Не удалось удалить замер',
  })
