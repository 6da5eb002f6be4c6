import {
  useMutation,
  useQuery,
  useQueryClient,
  type Query,
  type QueryClient,
  type QueryKey,
  type UseMutationReturnType,
} from '@tanstack/vue-query'
import { nextTick, toValue, type MaybeRefOrGetter } from 'vue'

import { getRetryDelay } from './connectivity'
import { ApiError, isNetworkFailure } from './errors'
import { sendSurely, SENDINGS } from './lostAnswers'
import { doubtAnswer } from './outdated'
import { changeStored, invalidateStored, PATIENCE } from './queryPersistence'
import { endsWithin } from './timeout'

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

interface Refreshing {
  refetchInterval?: ReturnType<typeof refreshEvery>
  refetchOnWindowFocus?: 'always'
}

/** Disabled while the id is missing. */
export function useQueryById<Data>(
  id: RecordId,
  toKey: (id: string) => QueryKey,
  read: (id: string, signal: AbortSignal) => Promise<Data>,
  refreshing: Refreshing = {},
) {
  return useQuery(() => {
    const currentId = toValue(id) ?? ''
    return {
      ...refreshing,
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

/** Reads again what others have changed. Until then, an empty answer doesn't count. */
export function followNews(
  queryClient: QueryClient,
  keys: readonly QueryKey[],
  { cancelRefetch = true } = {},
): void {
  for (const queryKey of keys) {
    queryClient.getQueryCache().findAll({ queryKey }).forEach(doubtAnswer)
    void queryClient.invalidateQueries({ queryKey }, { cancelRefetch })
  }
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

/** Keeps the answer's age and the mark "outdated", so that a stale answer stays stale. */
export function changeAnswer<Answer>(
  queryClient: QueryClient,
  queryKey: QueryKey,
  change: (answer: Answer) => Answer,
): void {
  const query = queryClient.getQueryCache().find({ queryKey })
  const { dataUpdatedAt: updatedAt, isInvalidated } = query?.state ?? {}
  queryClient.setQueryData<Answer>(queryKey, (answer) => answer && change(answer), { updatedAt })
  if (isInvalidated) query?.invalidate()
}

/**
 * Changes all answers whose key begins with `queryKey`, also those on the device, with which a page may start
 * later.
 */
export async function changeAnswers<Answer>(
  queryClient: QueryClient,
  queryKey: QueryKey,
  change: (answer: Answer) => Answer,
): Promise<void> {
  await queryClient.cancelQueries({ queryKey }) // they may still bring the old state back
  for (const [key] of queryClient.getQueriesData({ queryKey })) {
    changeAnswer(queryClient, key, change)
  }
  const storing = changeStored<Answer>(queryClient, [queryKey], (state) => {
    state.data = change(state.data)
  })
  await endsWithin(storing, PATIENCE) // a write that was done may not be told late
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

interface Write<Variables, Data> {
  write: (variables: Variables) => Promise<Data>
  /** Runs as soon as it is known that the write was done; the mutation waits for it. */
  whenDone?: (variables: Variables) => unknown
  /** The queries to read again. */
  listStale?: (variables: Variables) => readonly QueryKey[]
  /** The toast's text if the service gives no reason. */
  failure?: WriteFailure
  mutationKey?: QueryKey
}

/** How to find out what became of a write whose answer was lost. */
type LostAnswer<Variables, Data> =
  | {
      /** Reads whether the write was done. Not for writes whose answer is needed. */
      wasDone: (variables: Variables) => Promise<undefined extends Data ? boolean : never>
    }
  | { ifLost: keyof typeof SENDINGS }

/**
 * `mutate` and `mutateAsync` take no callbacks: those don't run when the component has gone or writes again.
 */
type WriteReturnType<Variables, Data> = Omit<
  UseMutationReturnType<Data, Error, Variables, unknown>,
  'mutate' | 'mutateAsync'
> & {
  mutate: (variables: Variables) => void
  mutateAsync: (variables: Variables) => Promise<Data>
}

/** Each write says what a lost answer means, so that nothing that was done is told as failed. */
export function useWrite<Variables = void, Data = void>(
  write: Write<Variables, Data> & LostAnswer<Variables, Data>,
): WriteReturnType<Variables, Data>
export function useWrite<Variables, Data>(
  options: Write<Variables, Data> & LostAnswer<Variables, Data>,
) {
  const { write, whenDone, listStale = () => [], failure, mutationKey } = options
  const queryClient = useQueryClient()

  async function send(variables: Variables): Promise<Data | undefined> {
    if ('wasDone' in options) {
      return sendSurely(
        () => write(variables),
        () => options.wasDone(variables),
      )
    }
    return SENDINGS[options.ifLost](() => write(variables))
  }

  return useMutation({
    mutationKey,
    async mutationFn(variables: Variables) {
      const data = await send(variables)
      await whenDone?.(variables)
      return data
    },
    // Also after a failure: the write may have been done although its answer was lost.
    onSettled: (_data, _error, variables) => invalidate(queryClient, listStale(variables)),
    meta: { failure },
  })
}
