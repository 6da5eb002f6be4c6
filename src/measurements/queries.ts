import { toValue, type MaybeRefOrGetter } from 'vue'

import { useQueryById, useWrite, type RecordId } from '@/core/queryHooks'
import { queryKeys } from '@/core/queryKeys'
import type { NewMeasurements } from '@/domain/progress'

import { measurementsApi } from './api'

/** The scope names the client's zone and date, for screens whose answers age with the day. */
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
    (measurements: NewMeasurements) => measurementsApi.record(measurements),
    ({ clientId }) => [queryKeys.progress.measurements(clientId)],
  )

/** The service finds a set by its id alone, so that nobody here knows whose it was. */
export const useDeleteMeasurements = () => useWrite(measurementsApi.delete, () => [['progress']])
