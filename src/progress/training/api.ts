import { apiClient, readJson, toSearchParams } from '@/core/http'
import type {
  CardioExercise,
  CardioProgress,
  CardioRecords,
  MobilityCompliance,
  ProgressViewMode,
} from '@/domain/exerciseProgress'

const WEEKS_BACK = 12

const CARDIO_PATHS = {
  'trainer-client': {
    exercises: 'cardio-progress/exercises',
    progress: 'cardio-progress',
    records: 'cardio-progress/records',
  },
  'client-self': {
    exercises: 'my/cardio-progress/exercises',
    progress: 'my/cardio-progress',
    records: 'my/cardio-progress/records',
  },
} as const

const MOBILITY_PATHS = {
  'trainer-client': 'mobility-compliance',
  'client-self': 'my/mobility-compliance',
} as const

/** A client's own requests name nobody. */
const nameClient = (mode: ProgressViewMode, clientId?: string) =>
  mode === 'trainer-client' ? { clientId } : {}

export const cardioProgressApi = {
  getExercises: (mode: ProgressViewMode, clientId?: string): Promise<CardioExercise[]> =>
    readJson(
      apiClient.get(CARDIO_PATHS[mode].exercises, {
        searchParams: toSearchParams(nameClient(mode, clientId)),
      }),
    ),

  getProgress: (
    mode: ProgressViewMode,
    exerciseId: string,
    clientId?: string,
  ): Promise<CardioProgress> =>
    readJson(
      apiClient.get(CARDIO_PATHS[mode].progress, {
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
      apiClient.get(CARDIO_PATHS[mode].records, {
        searchParams: toSearchParams({ exerciseId, ...nameClient(mode, clientId) }),
      }),
    ),
}

export const mobilityComplianceApi = {
  get: (mode: ProgressViewMode, clientId?: string, days = 30): Promise<MobilityCompliance> =>
    readJson(
      apiClient.get(MOBILITY_PATHS[mode], {
        searchParams: toSearchParams({ days, ...nameClient(mode, clientId) }),
      }),
    ),
}
