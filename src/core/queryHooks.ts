import {
  useMutation,
  useQuery,
  useQueryClient,
  type Query,
  type QueryClient,
  type QueryKey,
} from '@tanstack/vue-query'
import { nextTick, toValue, type MaybeRefOrGetter } from 'vue'

import { getRetryDelay } from './connectivity'
import { ApiError, isNetworkFailure } from './errors'
import { invalidateStored } from './queryPersistence'

export type RecordId = MaybeRefOrGetter<string | null | undefined>

/** After a network failure, the query is repeated sooner than after `interval`, with growing delays. */
export const refreshEvery =
  (interval: number | false) =>
  ({ state }: Pick<Query, 'state'>): number | false =>
    isNetworkFailure(state.error) ? getRetryDelay(state.errorUpdateCount) : interval

/**
 * For figures and switches that people would miss: after an error of the service, the query is also
 * repeated soon, up to three times with growing delays.
 */
export const refreshSoon =
  (interval: number | false) =>
  (query: Pick<Query, 'state'>): number | false => {
    const { error, errorUpdateCount: failures } = query.state
    const hasStumbled = error instanceof ApiError && error.status >= 500 && failures <= 3
    return hasStumbled && !isNetworkFailure(error)
      ? 1000 * 2 ** failures
      : refreshEvery(interval)(query)
  }

/** Disabled while the id is missing. */
export function useQueryById<Data>(
  id: RecordId,
  toKey: (id: string) => QueryKey,
  read: (id: string, signal: AbortSignal) => Promise<Data>,
) {
  return useQuery(() => {
    const currentId = toValue(id) ?? ''
    return {
      queryKey: toKey(currentId),
      queryFn: ({ signal }) => read(currentId, signal),
      enabled: currentId !== '',
    }
  })
}

/** Reads a record of a list. Null if it was deleted; the list that still shows it is then invalidated. */
export function useListedRecord<Data>(
  id: RecordId,
  toKey: (id: string) => QueryKey,
  read: (id: string, signal: AbortSignal) => Promise<Data | null>,
  listKey: QueryKey,
) {
  const queryClient = useQueryClient()
  return useQueryById(id, toKey, async (recordId, signal) => {
    const record = await read(recordId, signal)
    // `exact`, since the record's own key may begin with the list's.
    if (!record) void queryClient.invalidateQueries({ queryKey: listKey, exact: true })
    return record
  })
}

/** Marks answers as outdated. Those on the screen are loaded again in the background. */
export function invalidate(queryClient: QueryClient, keys: readonly QueryKey[]): void {
  for (const queryKey of keys) void queryClient.invalidateQueries({ queryKey })
  void invalidateStored(queryClient, keys)
}

/** Waits for running refetches, so that a form closes only when the screen behind it is up to date. */
export async function waitForScreens(
  queryClient: QueryClient,
  keys: readonly QueryKey[],
): Promise<void> {
  await nextTick() // refetches start in the next tick
  const readings = keys.map((queryKey) =>
    queryClient.refetchQueries({ queryKey, fetchStatus: 'fetching' }, { cancelRefetch: false }),
  )
  await Promise.all(readings)
}

/** Keeps the answer's `dataUpdatedAt`, so that a stale answer stays stale. */
export function changeAnswer<Answer>(
  queryClient: QueryClient,
  queryKey: QueryKey,
  change: (answer: Answer) => Answer,
): void {
  const updatedAt = queryClient.getQueryState(queryKey)?.dataUpdatedAt
  queryClient.setQueryData<Answer>(queryKey, (answer) => answer && change(answer), { updatedAt })
}

/**
 * For data that the service updates some time after answering a write: the first refetch may return old
 * values. The second one happens even if the component was unmounted.
 */
export function invalidateTwice(
  queryClient: QueryClient,
  keys: readonly QueryKey[],
  delay: number,
): void {
  invalidate(queryClient, keys)
  setTimeout(() => invalidate(queryClient, keys), delay)
}

/** The toast's text after a failed write; null if the component shows the failure itself. */
export type WriteFailure = string | null | ((error: unknown) => string)

declare module '@tanstack/vue-query' {
  interface Register {
    mutationMeta: { failure?: WriteFailure }
  }
}

/**
 * `listStale` names the queries to read again. `failure` is the toast's text if the service gives no
 * reason.
 */
export function useWrite<Variables = void, Data = void>(
  write: (variables: Variables) => Promise<Data>,
  listStale: (variables: Variables) => readonly QueryKey[] = () => [],
  failure?: WriteFailure,
) {
  const queryClient = useQueryClient()
  return useMutation({
    mutationFn: (variables: Variables) => write(variables),
    // Also after a failure: the write may have been done although its answer was lost.
    onSettled: (_data, _error, variables) => invalidate(queryClient, listStale(variables)),
    meta: { failure },
  })
}
