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
import { isNetworkFailure } from './errors'
import { invalidateStored } from './queryPersistence'

export type RecordId = MaybeRefOrGetter<string | null | undefined>

/**
 * Asks again every so often. What the service could not answer comes by itself and does not wait for
 * that, but troubles it ever less.
 */
export const refreshEvery =
  (interval: number | false) =>
  ({ state }: Pick<Query, 'state'>): number | false =>
    isNetworkFailure(state.error) ? getRetryDelay(state.errorUpdateCount) : interval

/** Reads what belongs to one record; nothing is asked while its id is missing. */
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

/** For a record that a list shows: null once it is gone, of which the list is told. */
export function useListedRecord<Data>(
  id: RecordId,
  toKey: (id: string) => QueryKey,
  read: (id: string, signal: AbortSignal) => Promise<Data | null>,
  listKey: QueryKey,
) {
  const queryClient = useQueryClient()
  return useQueryById(id, toKey, async (recordId, signal) => {
    const record = await read(recordId, signal)
    // Exactly: the record's own key may begin with that of the list.
    if (!record) void queryClient.invalidateQueries({ queryKey: listKey, exact: true })
    return record
  })
}

/** Screens that show the answers load them again; nobody waits for that. */
export function invalidate(queryClient: QueryClient, keys: readonly QueryKey[]): void {
  for (const queryKey of keys) void queryClient.invalidateQueries({ queryKey })
  void invalidateStored(queryClient, keys)
}

/** Until screens show what a write has changed: joins the readings that it has set off. */
export async function waitForScreens(
  queryClient: QueryClient,
  keys: readonly QueryKey[],
): Promise<void> {
  await nextTick() // with which the readings begin
  const readings = keys.map((queryKey) =>
    queryClient.refetchQueries({ queryKey, fetchStatus: 'fetching' }, { cancelRefetch: false }),
  )
  await Promise.all(readings)
}

/** The answer keeps its age: it is changed here, and not read again. */
export function changeAnswer<Answer>(
  queryClient: QueryClient,
  queryKey: QueryKey,
  change: (answer: Answer) => Answer,
): void {
  const updatedAt = queryClient.getQueryState(queryKey)?.dataUpdatedAt
  queryClient.setQueryData<Answer>(queryKey, (answer) => answer && change(answer), { updatedAt })
}

/**
 * For what the service works out a little after it has answered: an answer read at once may still be
 * the old one. The second time comes also when the screen that wrote has gone.
 */
export function invalidateTwice(
  queryClient: QueryClient,
  keys: readonly QueryKey[],
  delay: number,
): void {
  invalidate(queryClient, keys)
  setTimeout(() => invalidate(queryClient, keys), delay)
}

/** What a failed write says; null where the screen shows the failure by itself. */
export type WriteFailure = string | null | ((error: unknown) => string)

declare module '@tanstack/vue-query' {
  interface Register {
    mutationMeta: { failure?: WriteFailure }
  }
}

/**
 * A write, the keys of the answers that it makes stale, and what its one toast says when it fails
 * and the service gives no reason of its own.
 */
export function useWrite<Variables = void, Data = void>(
  write: (variables: Variables) => Promise<Data>,
  listStale: (variables: Variables) => readonly QueryKey[] = () => [],
  failure?: WriteFailure,
) {
  const queryClient = useQueryClient()
  return useMutation({
    mutationFn: (variables: Variables) => write(variables),
    // Also after a failure: the answer may have been lost, and not the work.
    onSettled: (_data, _error, variables) => invalidate(queryClient, listStale(variables)),
    meta: { failure },
  })
}
