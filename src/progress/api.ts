import { apiClient, readJson, readJsonOrNull, readVoid, toSearchParams } from '@/core/http'
import { pathTo } from '@/core/path'
import type { Checkin, NewCheckinFeedback, TrainerCheckinSubmission } from '@/domain/checkin'
import type {
  BodyWeightEntry,
  MeasurementsEntry,
  NewBodyWeight,
  NewMeasurements,
  NewProgressPhoto,
  ProgressPhoto,
  StrengthProgress,
  WeightMovingAverage,
  WeightTrend,
} from '@/domain/progress'

/** What a trainer sees and records of one client. */
export const progressApi = {
  getWeights: (clientId: string): Promise<BodyWeightEntry[]> =>
    readJson(apiClient.get('body-weights', { searchParams: { clientId } })),

  getWeightTrend: (clientId: string): Promise<WeightTrend | null> =>
    readJsonOrNull(apiClient.get('body-weights/trend', { searchParams: { clientId } })),

  getMovingAverage: (clientId: string): Promise<WeightMovingAverage | null> =>
    readJsonOrNull(apiClient.get('body-weights/moving-average', { searchParams: { clientId } })),

  recordWeight: (weight: NewBodyWeight): Promise<unknown> =>
    readJson(apiClient.post('body-weights', { json: weight })),

  getMeasurements: (clientId: string): Promise<MeasurementsEntry[]> =>
    readJson(apiClient.get('measurements', { searchParams: { clientId } })),

  getLatestMeasurements: (clientId: string): Promise<MeasurementsEntry | null> =>
    readJsonOrNull(apiClient.get('measurements/latest', { searchParams: { clientId } })),

  recordMeasurements: (measurements: NewMeasurements): Promise<unknown> =>
    readJson(apiClient.post('measurements', { json: measurements })),

  deleteMeasurements: (id: string): Promise<void> =>
    readVoid(apiClient.delete(pathTo`measurements/${id}`)),

  getCheckins: (clientId: string): Promise<Checkin[]> =>
    readJson(apiClient.get('check-ins', { searchParams: { clientId } })),

  getCheckin: (id: string): Promise<Checkin> => readJson(apiClient.get(pathTo`check-ins/${id}`)),

  giveFeedback: (id: string, feedback: NewCheckinFeedback): Promise<void> =>
    readVoid(apiClient.post(pathTo`check-ins/${id}/feedback`, { json: feedback })),

  submitCheckin: (id: string, submission: TrainerCheckinSubmission): Promise<void> =>
    readVoid(apiClient.post(pathTo`check-ins/${id}/submit`, { json: submission })),

  getPhotos: (clientId: string, poseId?: number): Promise<ProgressPhoto[]> =>
    readJson(apiClient.get('photos', { searchParams: toSearchParams({ clientId, poseId }) })),

  uploadPhoto: (photo: NewProgressPhoto): Promise<unknown> =>
    readJson(apiClient.post('photos', { json: photo })),

  deletePhoto: (id: string): Promise<void> => readVoid(apiClient.delete(pathTo`photos/${id}`)),

  getStrengthProgress: (clientId: string, exerciseId?: string): Promise<StrengthProgress> =>
    readJson(
      apiClient.get('strength-progress', {
        searchParams: toSearchParams({ clientId, exerciseId }),
      }),
    ),
}
