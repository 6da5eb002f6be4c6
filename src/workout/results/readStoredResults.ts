import type { QueryClient } from '@tanstack/vue-query'

import type { WorkoutResult } from '@/domain/workout'

import { workoutsApi } from '../api'
import type { WorkoutScope } from '../scope'

/**
 * Reloads a training day's results from the service and updates the cache. Rejects without a connection,
 * where a query would pause.
 */
export async function readStoredResults(
  queryClient: QueryClient,
  scope: WorkoutScope,
  ...ids: [programId: string, dayId: string]
): Promise<WorkoutResult[]> {
  const queryKey = scope.keys.dayResults(...ids)
  const updatedAt = Date.now()
  const results = await workoutsApi(scope).getDayResults(...ids)
  await queryClient.cancelQueries({ queryKey }) // a running request may bring older data
  queryClient.setQueryData(queryKey, results, { updatedAt })
  return results
}
