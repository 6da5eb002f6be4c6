import { ApiError, isNetworkFailure } from '@/core/errors'
import { apiClient, readGone, readJson, readJsonOrNull } from '@/core/http'
import { pathTo } from '@/core/path'
import type { AdHocOperationStatus } from '@/domain/workout'

import { WORKOUT_PATHS } from '../paths'
import type { AdHocSubstitutionRequest } from './request'

const path = WORKOUT_PATHS.client.results
const ONCE = { retry: 0 }

/** Replacements that clients pick from the library. Not queued: the service has to permit them. */
export const adHocApi = {
  /** Resolves to the id of the result. */
  postAdHocSubstitution: (json: AdHocSubstitutionRequest): Promise<string> =>
    readJson(apiClient.post(pathTo`${path}/ad-hoc-substitution`, { json })),

  /** Null when the service knows no operation with this id. */
  fetchAdHocOperationStatus: (operationId: string): Promise<AdHocOperationStatus | null> =>
    readJsonOrNull(apiClient.get(pathTo`${path}/operations/${operationId}`, ONCE)),

  deleteMyWorkoutResult: (resultId: string): Promise<void> =>
    readGone(apiClient.delete(pathTo`${path}/${resultId}`)),
}

/** Errors after which the result may have been stored all the same (lost answers, server errors). */
export const isRetryableWorkoutError = (error: unknown): boolean =>
  isNetworkFailure(error) ||
  (error instanceof ApiError && (error.status === 408 || error.status >= 500))
