/*
 * Sends the requests for measurements through the shared HTTP client and passes each response to
 * the reader that fits it: a list, a JSON value or a deletion.
 */
import { apiClient, readGone, readJson, readList } from '@/core/http'
import { pathTo } from '@/core/path'
import type { MeasurementsEntry, NewMeasurements } from '@/domain/progress'

/** A client's measurements, for their trainer. */
export const measurementsApi = {
  getMeasurements: (clientId: string): Promise<MeasurementsEntry[]> =>
    readList(apiClient.get('measurements', { searchParams: { clientId } })),

  // The answer is typed `unknown`, so callers can't rely on its shape.
  record: (measurements: NewMeasurements): Promise<unknown> =>
    readJson(apiClient.post('measurements', { json: measurements })),

  delete: (id: string): Promise<void> => readGone(apiClient.delete(pathTo`measurements/${id}`)),
}
