import { computed, type Ref } from 'vue'

interface Query {
  data: Readonly<Ref<unknown>>
  isError: Readonly<Ref<boolean>>
  isFetching: Readonly<Ref<boolean>>
  isPaused: Readonly<Ref<boolean>>
  errorUpdateCount: Readonly<Ref<number>>
  refetch: () => Promise<unknown>
}

/** Also while it is asked again: a failure stays on screen with its button. */
const hasFailed = ({ data, isError, errorUpdateCount }: Query): boolean =>
  isError.value || (data.value === undefined && errorUpdateCount.value > 0)

/**
 * For a screen that shows the answers of several queries at once: it tells of any failure, and asks
 * again for what failed. There is nothing to show without those that are needed; others only add to it.
 */
export function joinQueries<Data>(
  data: Readonly<Ref<Data | undefined>>,
  needed: readonly Query[],
  others: readonly Query[] = [],
) {
  const queries = [...needed, ...others]
  const missing = computed(() => needed.filter((query) => query.data.value === undefined))
  return {
    data,
    isPaused: computed(() => missing.value.some(({ isPaused }) => isPaused.value)),
    errorUpdateCount: computed(() => missing.value.filter(hasFailed).length),
    isError: computed(() => queries.some(hasFailed)),
    isFetching: computed(() => queries.some(({ isFetching }) => isFetching.value)),
    refetch: () => Promise.all(queries.filter(hasFailed).map(({ refetch }) => refetch())),
  }
}
