import type { QueryKey, UseQueryReturnType } from '@tanstack/vue-query'
import { computed, type MaybeRefOrGetter } from 'vue'

import { countPauseAsFailure } from './countPauseAsFailure'
import { useLastKnown } from './useLastKnown'

/**
 * Makes `QueryView` show an earlier day's answer while today's can't be loaded. While the service is
 * unreachable, a note says that the data are old.
 */
export function withEarlierDay<Data>(
  query: UseQueryReturnType<Data, Error>,
  keyWithoutDay: MaybeRefOrGetter<QueryKey>,
) {
  const earlier = useLastKnown(query, keyWithoutDay)
  const data = computed(() => query.data.value ?? earlier.value?.data)
  /** False until the device's storage was searched for an earlier answer. */
  const isSearched = computed(() => data.value !== undefined || earlier.value === null)
  return {
    ...countPauseAsFailure({ ...query, data }),
    isPaused: computed(() => query.isPaused.value && isSearched.value),
    errorUpdateCount: computed(() => (isSearched.value ? query.errorUpdateCount.value : 0)),
  }
}
