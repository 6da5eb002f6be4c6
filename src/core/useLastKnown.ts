import { useQuery, type QueryKey } from '@tanstack/vue-query'
import { computed, toValue, type ComputedRef, type MaybeRefOrGetter, type Ref } from 'vue'

import { findStoredAnswer, type KnownAnswer } from './queryPersistence'

interface QueryOfToday<Data> {
  data: Ref<Data | undefined>
  isPaused: Ref<boolean>
  errorUpdateCount: Ref<number>
}

/**
 * For a query whose key carries the day: the newest stored answer of an earlier one, as long as that
 * of today can't be had; null when there is none. The key is the query's own without the day.
 */
export function useLastKnown<Data>(
  { data, isPaused, errorUpdateCount }: QueryOfToday<Data>,
  queryKey: MaybeRefOrGetter<QueryKey>,
): ComputedRef<KnownAnswer<Data> | null | undefined> {
  const { data: lastKnown } = useQuery({
    queryKey: computed(() => ['last-known', ...toValue(queryKey)]),
    queryFn: () => findStoredAnswer<Data>(toValue(queryKey)),
    enabled: () => data.value === undefined && (isPaused.value || errorUpdateCount.value > 0),
    networkMode: 'always',
    staleTime: 0,
    gcTime: 0,
  })
  // It stays while an answer of today is on its way.
  return computed(() => (data.value === undefined ? lastKnown.value : undefined))
}
