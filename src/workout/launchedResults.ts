import { partialMatchKey, useQueryClient, type QueryClient } from '@tanstack/vue-query'
import { onScopeDispose } from 'vue'

import { onOutdated } from '@/core/outbox'
import { changeAnswer, invalidate } from '@/core/queryHooks'
import { queryKeys } from '@/core/queryKeys'
import { persistQueryByKey } from '@/core/queryPersistence'
import { readForPress } from '@/core/readForPress'
import type { WorkoutResult } from '@/domain/workout'
import { putLaunchedResults, type WorkoutLaunch } from '@/domain/workoutLaunch'

import { toDayQuery, type DayIds } from './dayResults'
import { trainerScope } from './scope'

const LAUNCH = queryKeys.workoutLaunch.data()

const listDays = (queryClient: QueryClient) =>
  (queryClient.getQueryData<WorkoutLaunch>(LAUNCH)?.clients ?? []).flatMap(
    ({ program, resultsByDay }) =>
      resultsByDay.map(({ dayId, results }) => ({
        ids: [program.id, dayId] satisfies DayIds,
        results,
      })),
  )

/**
 * Reads the results of one training day into `workout-launch`, which is too large to be read again for each
 * of them.
 */
async function renewDay(queryClient: QueryClient, ids: DayIds): Promise<void> {
  const day = { ...toDayQuery(trainerScope, ids), staleTime: 0 }
  try {
    // Without an answer, a query would first take the one that the device has kept from earlier.
    const isAnswered = Boolean(queryClient.getQueryState(day.queryKey)?.dataUpdatedAt)
    await (isAnswered ? queryClient.fetchQuery(day) : readForPress(queryClient, day))
    const read = queryClient.getQueryState<WorkoutResult[]>(day.queryKey)
    if (!read?.data) return
    const { data: results, dataUpdatedAt: readAt } = read
    changeAnswer<WorkoutLaunch>(queryClient, LAUNCH, (launch) =>
      putLaunchedResults(launch, ids, { results, readAt }),
    )
    await persistQueryByKey(LAUNCH, queryClient)
  } catch {
    invalidate(queryClient, [LAUNCH]) // read again as a whole when it is needed
  }
}

/** Follows results that are recorded in this tab or another. */
export function useLaunchedResults(): void {
  const queryClient = useQueryClient()
  onScopeDispose(
    onOutdated((keys) => {
      const days = listDays(queryClient).filter(({ ids }) => {
        const queryKey = trainerScope.keys.dayResults(...ids)
        return keys.some((key) => key.length === queryKey.length && partialMatchKey(queryKey, key))
      })
      for (const { ids } of days) void renewDay(queryClient, ids)
    }),
  )
}

/** Reads a result again to which the trainer has given feedback. */
export function renewLaunchedResult(queryClient: QueryClient, resultId: string): void {
  const day = listDays(queryClient).find(({ results }) => results.some(({ id }) => id === resultId))
  if (day) void renewDay(queryClient, day.ids)
}
