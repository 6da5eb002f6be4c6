/*
 * Reads and writes weights and photos for one client through the shared HTTP client. Reads name
 * the client in the search parameters, while the writes send the whole record as JSON.
 */
import { apiClient, readGone, readJson, readJsonOrNull, readList } from '@/core/http'
import { pathTo } from '@/core/path'
import type {
  BodyWeightEntry,
  NewBodyWeight,
  NewProgressPhoto,
  ProgressPhoto,
  WeightMovingAverage,
  WeightTrend,
} from '@/domain/progress'

/** A client's progress, for their trainer. */
export const progressApi = {
  getWeights: (clientId: string): Promise<BodyWeightEntry[]> =>
    readList(apiClient.get('body-weights', { searchParams: { clientId } })),

  // Null is a regular result here, so callers must handle a client without a trend.
  getWeightTrend: (clientId: string): Promise<WeightTrend | null> =>
    readJsonOrNull(apiClient.get('body-weights/trend', { searchParams: { clientId } })),

  getMovingAverage: (clientId: string): Promise<WeightMovingAverage | null> =>
    readJsonOrNull(apiClient.get('body-weights/moving-average', { searchParams: { clientId } })),

  // The answer is typed as unknown, so callers can't rely on its fields.
  recordWeight: (weight: NewBodyWeight): Promise<unknown> =>
    readJson(apiClient.post('body-weights', { json: weight })),

  getPhotos: (clientId: string): Promise<ProgressPhoto[]> =>
    readList(apiClient.get('photos', { searchParams: { clientId } })),

  uploadPhoto: (photo: NewProgressPhoto): Promise<unknown> =>
    readJson(apiClient.post('photos', { json: photo })),

  // The photo's id is enough; no client is named.
  deletePhoto: (id: string): Promise<void> => readGone(apiClient.delete(pathTo`photos/${id}`)),
}
