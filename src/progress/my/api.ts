/*
 * Sends the requests for a person's own weights, measurements, photos and strength. Functions that
 * take OwnProgressPaths work on whichever set of paths the caller passes, while deleting a
 * measurement and listing photos always go to paths under my/.
 */
import { apiClient, readGone, readJsonOrNull, readList, readVoid } from '@/core/http'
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

import type { OwnProgressPaths } from './paths'

export const recordMyWeight = (
  { weights }: OwnProgressPaths,
  weight: OwnBodyWeight,
): Promise<void> => readVoid(apiClient.post(weights, { json: weight }))

export const getMyWeights = ({ weights }: OwnProgressPaths): Promise<BodyWeightEntry[]> =>
  readList(apiClient.get(weights))

/**
 * Null is a regular answer here, unlike for the list of weights, which is read as an array.
 */
export const getMyWeightTrend = ({ weights }: OwnProgressPaths): Promise<WeightTrend | null> =>
  readJsonOrNull(apiClient.get(pathTo`${weights}/trend`))

export const getMyMeasurements = ({
  measurements,
}: OwnProgressPaths): Promise<MeasurementsEntry[]> => readList(apiClient.get(measurements))

export const recordMyMeasurements = (
  { measurements }: OwnProgressPaths,
  measured: OwnMeasurements,
): Promise<void> => readVoid(apiClient.post(measurements, { json: measured }))

/**
 * Takes no paths, so it can only delete from the list that CLIENT_PATHS.measurements names.
 */
export const deleteMyMeasurement = (id: string): Promise<void> =>
  readGone(apiClient.delete(pathTo`my/measurements/${id}`))

export const getMyPhotos = (): Promise<ProgressPhoto[]> => readList(apiClient.get('my/photos'))

export const getMyStrengthExercises = ({
  strength,
}: OwnProgressPaths): Promise<StrengthProgressExercise[]> =>
  readList(apiClient.get(pathTo`${strength}/exercises`))

/**
 * The exercise is chosen by a search parameter on the strength path itself; the list of exercises
 * lies one level below it.
 */
export const getMyStrengthProgress = (
  { strength }: OwnProgressPaths,
  exerciseId: string,
): Promise<StrengthProgress | null> =>
  readJsonOrNull(apiClient.get(strength, { searchParams: { exerciseId } }))
