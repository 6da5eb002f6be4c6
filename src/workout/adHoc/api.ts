import { ApiError, isNetworkFailure } from '@/core/errors'
import { apiClient, readJson, readJsonOrNull, readVoid } from '@/core/http'
import { pathTo } from '@/core/path'
import type { AdHocOperationStatus } from '@/domain/workout'

import { WORKOUT_PATHS } from '../paths'
import type { AdHocSubstitutionRequest } from './request'

const path = WORKOUT_PATHS.client.results
const ONCE = { retry: 0 }

/** A client's free substitutions. None is queued: whether it is allowed, only the service knows. */
export const adHocApi = {
  /** Answers the id of the result. */
  postAdHocSubstitution: (json: AdHocSubstitutionRequest): Promise<string> =>
    readJson(apiClient.post(pathTo`${path}/ad-hoc-substitution`, { json })),

  /** Null: the service has no trace of it. */
  fetchAdHocOperationStatus: (operationId: string): Promise<AdHocOperationStatus | null> =>
    readJsonOrNull(apiClient.get(pathTo`${path}/operations/${operationId}`, ONCE)),

  deleteMyWorkoutResult: (resultId: string): Promise<void> =>
    readVoid(apiClient.delete(pathTo`${path}/${resultId}`)),
}

/** The work may have been done all the same. */
export const isRetryableWorkoutError = (error: unknown): boolean =>
  isNetworkFailure(error) ||
  (error instanceof ApiError && (error.status === 408 || error.status >= 500))
