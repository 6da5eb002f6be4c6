import { computed, type Ref } from 'vue'

interface Query<Data> {
  data: Readonly<Ref<Data | undefined>>
  isError: Readonly<Ref<boolean>>
  isFetching: Readonly<Ref<boolean>>
  isPaused: Readonly<Ref<boolean>>
  errorUpdateCount: Readonly<Ref<number>>
  refetch: () => Promise<unknown>
}

/** Also while it is asked again: a failure stays on screen with its button. */
const hasFailed = ({ data, isError, errorUpdateCount }: Query<unknown>): boolean =>
  isError.value || (data.value === undefined && errorUpdateCount.value > 0)

/** For a card that shows one answer and leans on another: it tells of either failure. */
export function joinQueries<Data>(main: Query<Data>, other: Query<unknown>) {
  const queries = [main, other]
  return {
    data: main.data,
    isPaused: main.isPaused,
    errorUpdateCount: main.errorUpdateCount,
    isError: computed(() => queries.some(hasFailed)),
    isFetching: computed(() => queries.some(({ isFetching }) => isFetching.value)),
    refetch: () => Promise.all(queries.filter(hasFailed).map(({ refetch }) => refetch())),
  }
}
