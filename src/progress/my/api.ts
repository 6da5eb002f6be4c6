import { apiClient, readJson, readJsonOrNull, readVoid } from '@/core/http'
import { pathTo } from '@/core/path'
import type {
  BodyWeightEntry,
  MeasurementsEntry,
  OwnBodyWeight,
  OwnMeasurements,
  ProgressPhoto,
  StrengthProgress,
  StrengthProgressExercise,
  WeightTrend,
} from '@/domain/progress'

export const recordMyWeight = (weight: OwnBodyWeight): Promise<void> =>
  readVoid(apiClient.post('my/body-weights', { json: weight }))

export const getMyWeights = (): Promise<BodyWeightEntry[]> =>
  readJson(apiClient.get('my/body-weights'))

export const getMyWeightTrend = (): Promise<WeightTrend | null> =>
  readJsonOrNull(apiClient.get('my/body-weights/trend'))

export const getMyMeasurements = (): Promise<MeasurementsEntry[]> =>
  readJson(apiClient.get('my/measurements'))

export const recordMyMeasurements = (measurements: OwnMeasurements): Promise<void> =>
  readVoid(apiClient.post('my/measurements', { json: measurements }))

export const deleteMyMeasurement = (id: string): Promise<void> =>
  readVoid(apiClient.delete(pathTo`my/measurements/${id}`))

export const getMyPhotos = (): Promise<ProgressPhoto[]> => readJson(apiClient.get('my/photos'))

export const getMyStrengthExercises = (): Promise<StrengthProgressExercise[]> =>
  readJson(apiClient.get('my/strength-progress/exercises'))

export const getMyStrengthProgress = (exerciseId: string): Promise<StrengthProgress | null> =>
  readJsonOrNull(apiClient.get('my/strength-progress', { searchParams: { exerciseId } }))
