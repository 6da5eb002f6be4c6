import { useQuery, type QueryKey } from '@tanstack/vue-query'
import { computed, toValue, type ComputedRef, type MaybeRefOrGetter, type Ref } from 'vue'

import { findStoredAnswer, type KnownAnswer } from './queryPersistence'

interface QueryOfToday<Data> {
  data: Ref<Data | undefined>
  isPaused: Ref<boolean>
  errorUpdateCount: Ref<number>
}

/**
 * For queries with the date in their key: the newest stored answer of an earlier day, while today's can't
 * be loaded. Null if there is none. `key` is the query's key without the date.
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
  // Shown until today's answer arrives.
  return computed(() => (data.value === undefined ? lastKnown.value : undefined))
}
