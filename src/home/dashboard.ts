import { useQuery, type Query } from '@tanstack/vue-query'
import { toValue, type MaybeRefOrGetter } from 'vue'

import { useToday } from '@/core/dates'
import { ApiError, isNetworkFailure } from '@/core/errors'
import { apiClient, readJson } from '@/core/http'
import { refreshEvery } from '@/core/queryHooks'
import { queryKeys } from '@/core/queryKeys'
import type { DashboardSummary } from '@/domain/clientHome'

const TWO_MINUTES = 120_000

/** After a server error, retries soon, up to three times with growing pauses. */
function refreshSoon(query: Pick<Query, 'state'>): number | false {
  const { error, errorUpdateCount: failures } = query.state
  const hasStumbled = error instanceof ApiError && error.status >= 500 && failures <= 3
  return hasStumbled && !isNetworkFailure(error) ? 1000 * 2 ** failures : refreshEvery(false)(query)
}

/** The summary of the client's day; loaded again when the date changes. */
export function useMyDashboard(enabled: MaybeRefOrGetter<boolean> = true) {
  const { queryScope } = useToday()
  return useQuery(() => ({
    queryKey: queryKeys.my.dashboard(queryScope.value),
    queryFn: ({ signal }): Promise<DashboardSummary> =>
      readJson(apiClient.get('my/dashboard', { signal })),
    staleTime: TWO_MINUTES,
    enabled: toValue(enabled),
    refetchInterval: refreshSoon,
  }))
}
