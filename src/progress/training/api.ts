/*
 * Requests cardio progress and mobility compliance for one of several viewers. The mode picks the
 * base path from `VIEWERS` and decides whether the client's id is sent, so callers can pass the
 * same arguments in each mode. Answers are read as a list for the exercises and as a single object
 * elsewhere.
 */
import { apiClient, readJson, readList, toSearchParams } from '@/core/http'
import { pathTo } from '@/core/path'
import type {
  CardioExercise,
  CardioProgress,
  CardioRecords,
  MobilityCompliance,
  ProgressViewMode,
} from '@/domain/exerciseProgress'

import { VIEWERS } from './viewers'

const WEEKS_BACK = 12

/**
 * With 'trainer-client' and 'anna' this gives `{ clientId: 'anna' }`; with 'self' it gives `{}`,
 * even if an id was passed. It doesn't check that a needed id is there: the queries do that before
 * they run.
 */
const nameClient = (mode: ProgressViewMode, clientId?: string) =>
  VIEWERS[mode].namesClient ? { clientId } : {}

export const cardioProgressApi = {
  getExercises: (mode: ProgressViewMode, clientId?: string): Promise<CardioExercise[]> =>
    readList(
      apiClient.get(pathTo`${VIEWERS[mode].paths.cardio}/exercises`, {
        searchParams: toSearchParams(nameClient(mode, clientId)),
      }),
    ),

  getProgress: (
    mode: ProgressViewMode,
    exerciseId: string,
    clientId?: string,
  ): Promise<CardioProgress> =>
    readJson(
      apiClient.get(VIEWERS[mode].paths.cardio, {
        searchParams: toSearchParams({
          exerciseId,
          weeksBack: WEEKS_BACK,
          ...nameClient(mode, clientId),
        }),
      }),
    ),

  getRecords: (
    mode: ProgressViewMode,
    exerciseId: string,
    clientId?: string,
  ): Promise<CardioRecords> =>
    readJson(
      apiClient.get(pathTo`${VIEWERS[mode].paths.cardio}/records`, {
        searchParams: toSearchParams({ exerciseId, ...nameClient(mode, clientId) }),
      }),
    ),
}

export const mobilityComplianceApi = {
  get: (mode: ProgressViewMode, clientId?: string, days = 30): Promise<MobilityCompliance> =>
    readJson(
      apiClient.get(VIEWERS[mode].paths.mobility, {
        searchParams: toSearchParams({ days, ...nameClient(mode, clientId) }),
      }),
    ),
}
