import { useQuery } from '@tanstack/vue-query'

import { useToday } from '@/core/dates'
import { queryKeys } from '@/core/queryKeys'

import { analyticsApi } from './api'

const MINUTE = 60_000
const DAY = 24 * 60 * MINUTE

export function useAnalytics() {
  const { queryScope } = useToday()
  return useQuery(() => ({
    queryKey: queryKeys.analytics.data(queryScope.value),
    queryFn: analyticsApi.getAnalytics,
    staleTime: 5 * MINUTE,
    gcTime: DAY, // keeps the figures in memory for opening the page again offline
  }))
}
