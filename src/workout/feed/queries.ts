import { useQuery } from '@tanstack/vue-query'
import { toValue, type MaybeRefOrGetter } from 'vue'

import { useToday } from '@/core/dates'
import { queryKeys } from '@/core/queryKeys'

import { workoutFeedApi } from './api'

const MINUTE = 60_000
const DAY = 24 * 60 * MINUTE

/** The workouts that clients recorded in the last `days` days. */
export function useWorkoutFeed(days: MaybeRefOrGetter<number>) {
  const { queryScope } = useToday()
  return useQuery(() => {
    const count = toValue(days)
    return {
      queryKey: queryKeys.workoutFeed.data(count, queryScope.value),
      queryFn: () => workoutFeedApi.getFeed(count),
      staleTime: 2 * MINUTE,
      gcTime: DAY, // keeps the list for a later visit without a connection
      shallow: true,
    }
  })
}
