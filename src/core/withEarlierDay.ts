import type { QueryKey, UseQueryReturnType } from '@tanstack/vue-query'
import { computed, type MaybeRefOrGetter } from 'vue'

import { countPauseAsFailure } from './countPauseAsFailure'
import { useLastKnown } from './useLastKnown'

/**
 * For `QueryView`: a query whose key carries the day, and the last answer of an earlier one while
 * today's can't be had. Both show their note as soon as the service is out of reach.
 */
export function withEarlierDay<Data>(
  query: UseQueryReturnType<Data, Error>,
  keyWithoutDay: MaybeRefOrGetter<QueryKey>,
) {
  const earlier = useLastKnown(query, keyWithoutDay)
  const data = computed(() => query.data.value ?? earlier.value?.data)
  /** Until the device has been asked for an earlier answer, nothing is missing. */
  const isSearched = computed(() => data.value !== undefined || earlier.value === null)
  return {
    ...countPauseAsFailure({ ...query, data }),
    isPaused: computed(() => query.isPaused.value && isSearched.value),
    errorUpdateCount: computed(() => (isSearched.value ? query.errorUpdateCount.value : 0)),
  }
}
