import { toValue, type MaybeRefOrGetter } from 'vue'

import { deleteSurely } from '@/core/lostAnswers'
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

export const useRecordMeasurements = () =>
  useWrite(
    recordOnce(
      (measurements: NewMeasurements) => measurementsApi.record(measurements),
      ({ clientId }) => measurementsApi.getMeasurements(clientId),
    ),
    ({ clientId }) => [queryKeys.progress.measurements(clientId)],
    'Не удалось записать замеры',
  )

export const useDeleteMeasurements = (clientId: MaybeRefOrGetter<string>) =>
  useWrite(
    (id: string) => {
      const owner = toValue(clientId)
      const list = () => measurementsApi.getMeasurements(owner)
      return deleteSurely(id, () => measurementsApi.delete(id), list)
    },
    () => [['progress']],
    'Не удалось удалить замер',
  )
