/*
 * Loads the client's dashboard and corrects each answer with withSentWeight before it enters the
 * cache, so that whatever reads this entry gets the corrected weight.
 */
import { useQuery } from '@tanstack/vue-query'
import { toValue, type MaybeRefOrGetter } from 'vue'

import { useToday } from '@/core/dates'
import { apiClient, readJson } from '@/core/http'
import { refreshSoon } from '@/core/queryHooks'
import { queryKeys } from '@/core/queryKeys'
import type { DashboardSummary } from '@/domain/clientHome'
import { withSentWeight } from '@/measurements/sentWeight'

const TWO_MINUTES = 120_000

/** The summary of the client's day; loaded again when the date changes. */
export function useMyDashboard(enabled: MaybeRefOrGetter<boolean> = true) {
  const { queryScope } = useToday()
  return useQuery(() => ({
    queryKey: queryKeys.my.dashboard(queryScope.value),
    // Passing the signal on lets Vue Query abort the request when the query is cancelled.
    queryFn: async ({ signal }) =>
      withSentWeight(await readJson<DashboardSummary>(apiClient.get('my/dashboard', { signal }))),
    staleTime: TWO_MINUTES,
    enabled: toValue(enabled),
    refetchInterval: refreshSoon(false),
  }))
}
