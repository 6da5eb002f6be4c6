import { computed, type Ref } from 'vue'

import { isOutdated } from './outdated'

interface Query {
  data: Readonly<Ref<unknown>>
  dataUpdatedAt?: Readonly<Ref<number>>
  isError: Readonly<Ref<boolean>>
  isFetching: Readonly<Ref<boolean>>
  isPaused: Readonly<Ref<boolean>>
  errorUpdateCount: Readonly<Ref<number>>
  refetch: () => Promise<unknown>
}

/** Stays true during a retry, so that the failure with its button doesn't flicker. */
const hasFailed = ({ data, isError, errorUpdateCount }: Query): boolean =>
  isError.value || (data.value === undefined && errorUpdateCount.value > 0)

/**
 * Combines several queries for one `QueryView`. It reports any failure, and a retry repeats only failed
 * queries. Without an answer to all `needed` ones there is nothing to show.
 */
export function joinQueries<Data>(
  data: Readonly<Ref<Data | undefined>>,
  needed: readonly Query[],
  others: readonly Query[] = [],
) {
  const queries = [...needed, ...others]
  const missing = computed(() =>
    needed.filter((query) => query.data.value === undefined || isOutdated(query)),
  )
  return {
    data,
    isPaused: computed(() => missing.value.some(({ isPaused }) => isPaused.value)),
    // Any needed query may be the reason why an empty answer doesn't count.
    errorUpdateCount: computed(
      () => (data.value === undefined ? missing.value : needed).filter(hasFailed).length,
    ),
    isError: computed(() => queries.some(hasFailed)),
    isOutdated: computed(() => needed.some(isOutdated)),
    /** Whether the failure left a gap, instead of older data. */
    isIncomplete: computed(() =>
      queries.some((query) => hasFailed(query) && query.data.value === undefined),
    ),
    isFetching: computed(() => queries.some(({ isFetching }) => isFetching.value)),
    refetch: () => Promise.all(queries.filter(hasFailed).map(({ refetch }) => refetch())),
  }
}
