import type { QueryClient } from '@tanstack/vue-query'

import type { WorkoutResult } from '@/domain/workout'

import { workoutsApi } from '../api'
import type { WorkoutScope } from '../scope'

/**
 * What the service has of a training day, read anew, for the screens too. It fails where a query
 * would wait for the connection.
 */
export async function readStoredResults(
  queryClient: QueryClient,
  scope: WorkoutScope,
  ...ids: [programId: string, dayId: string]
): Promise<WorkoutResult[]> {
  const queryKey = scope.keys.dayResults(...ids)
  const updatedAt = Date.now()
  const results = await workoutsApi(scope).getDayResults(...ids)
  await queryClient.cancelQueries({ queryKey }) // what is on its way may be older
  queryClient.setQueryData(queryKey, results, { updatedAt })
  return results
}
