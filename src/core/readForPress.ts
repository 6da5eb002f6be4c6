import type { QueryClient, QueryFunction, QueryKey } from '@tanstack/vue-query'

import { getIdentitySignal } from './identityChange'
import { persistQuery, wasAskedBefore } from './queryPersistence'

interface Reading<Answer> {
  queryKey: QueryKey
  /** By default the function with which the screens read the query. */
  queryFn?: QueryFunction<Answer>
}

/**
 * Reads from the service what the answer to a press depends on, and caches it. Queries wait while the
 * service seems to be away, and end with their screens; this request is sent at once and has its own end.
 */
export async function readForPress<Answer>(
  queryClient: QueryClient,
  { queryKey, queryFn }: Reading<Answer>,
): Promise<Answer> {
  const cache = queryClient.getQueryCache()
  const read = queryFn ?? cache.find<Answer>({ queryKey })?.options.queryFn
  if (typeof read !== 'function') throw new Error(`Nothing reads ${JSON.stringify(queryKey)}`)

  const signal = getIdentitySignal()
  const askedAt = Date.now()
  const answer = await read({ client: queryClient, queryKey, signal, meta: undefined })
  signal.throwIfAborted()

  const query = cache.build(queryClient, queryClient.defaultQueryOptions({ queryKey }))
  if (query.state.dataUpdatedAt > askedAt) return answer
  const isRunning = query.state.fetchStatus === 'fetching'
  if (isRunning && wasAskedBefore(query, askedAt)) void query.cancel({ revert: true })
  // The screens read again what was invalidated meanwhile. Without one, the mark has to stay.
  const isInvalidated = query.state.isInvalidated && !query.isActive()
  queryClient.setQueryData<Answer>(queryKey, answer, { updatedAt: askedAt })
  if (isInvalidated) query.invalidate()
  void persistQuery(query)
  return answer
}
