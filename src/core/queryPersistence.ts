import type {
  Query,
  QueryClient,
  QueryFunction,
  QueryFunctionContext,
  QueryKey,
  QueryState,
} from '@tanstack/vue-query'

import { RequestIdentityChangedError } from './identityChange'
import {
  createScopedQueryStorage,
  createStoredQueries,
  deviceStorage,
  type QueryStorage,
} from './queryStorage'

/** What the main screens show; everything else is fetched anew after a reload. */
export const PERSISTED_QUERY_ROOTS: readonly unknown[] = [
  'my',
  'clients',
  'client-drafts',
  'workouts',
  'programs',
  'workout-launch',
  'self-training',
  'dashboard',
  'exercise-catalog',
  'effective-previous-result',
]

export const isPersistedQuery = (queryKey: QueryKey): boolean =>
  PERSISTED_QUERY_ROOTS.includes(queryKey[0])

/** Remembers the key of now; the result throws once another key has taken its place. */
function captureKey(getKey: () => string | null | undefined): () => void {
  const key = getKey()
  return () => {
    if (getKey() !== key) throw new RequestIdentityChangedError()
  }
}

/** Ends a query whose identity changed while it ran. */
export function guardQueryScope<Data, Key extends QueryKey>(
  queryFunction: QueryFunction<Data, Key>,
  getOwnerKey: () => string | null | undefined,
): QueryFunction<Data, Key> {
  return async (context) => {
    const assertOwner = captureKey(getOwnerKey)
    try {
      return await queryFunction(context)
    } finally {
      assertOwner()
    }
  }
}

export interface ScopedQueryPersister {
  persisterFn: <Data, Key extends QueryKey>(
    queryFunction: QueryFunction<Data, Key>,
    context: QueryFunctionContext<Key>,
    query: Query,
  ) => Promise<Data>
  persistQueryByKey: (queryKey: QueryKey, queryClient: QueryClient) => Promise<void>
  /** Shows what is stored while a query waits for the network. */
  restorePausedQuery: (query: Query) => Promise<void>
}

type Client = QueryFunctionContext['client']

interface ScopedPersisterOptions {
  /** The authorization scope that owns what is stored now; none, and nothing is read or written. */
  getIdentityId: () => string | null | undefined
  storage?: QueryStorage
}

export function createScopedQueryPersister({
  getIdentityId: getScope,
  storage = deviceStorage,
}: ScopedPersisterOptions): ScopedQueryPersister {
  /** Bound to its scope for good, whichever scope is current when a write ends. */
  const storedOf = (scope: string) =>
    createStoredQueries(createScopedQueryStorage(() => scope, storage))

  /** The cache takes restored data for a fresh result; afterwards it learns the true age. */
  function ageRestoredQuery(query: Query, state: QueryState, client: Client): void {
    const updateCount = query.state.dataUpdateCount + 1
    setTimeout(() => {
      const isCached = client.getQueryCache().get(query.queryHash) === query
      if (!isCached || query.state.dataUpdateCount !== updateCount) return
      const { dataUpdatedAt, errorUpdatedAt } = state
      query.setState({ dataUpdatedAt, errorUpdatedAt })
      if (query.isStale()) query.fetch().catch(() => undefined) // the query keeps its own error
    })
  }

  return {
    async persisterFn<Data, Key extends QueryKey>(
      queryFunction: QueryFunction<Data, Key>,
      context: QueryFunctionContext<Key>,
      query: Query,
    ): Promise<Data> {
      const scope = getScope()
      if (!scope) return queryFunction(context)
      const assertScope = captureKey(getScope)
      if (query.state.data === undefined) {
        const state = await storedOf(scope).read(query.queryHash)
        assertScope()
        if (state) {
          ageRestoredQuery(query, state, context.client)
          return state.data as Data
        }
      }
      const data = await queryFunction(context)
      assertScope()
      setTimeout(() => {
        if (getScope() === scope) void storedOf(scope).write(query)
      })
      return data
    },

    async persistQueryByKey(queryKey, queryClient) {
      const scope = getScope()
      const query = queryClient.getQueryCache().find({ queryKey })
      if (!scope || !query) return
      const assertScope = captureKey(getScope)
      await storedOf(scope).write(query)
      assertScope()
    },

    async restorePausedQuery(query) {
      const scope = getScope()
      if (!scope || query.state.data !== undefined) return
      const state = await storedOf(scope).read(query.queryHash)
      const isWaiting = query.state.fetchStatus === 'paused' && query.state.data === undefined
      if (!state || !isWaiting || getScope() !== scope) return
      query.setData(state.data, { updatedAt: state.dataUpdatedAt, manual: true })
    },
  }
}

let pagePersister: ScopedQueryPersister | null = null

export function setQueryPersister(persister: ScopedQueryPersister): void {
  pagePersister = persister
}

/** Keeps data that was changed in the cache by hand, so that the change survives a reload. */
export async function persistQueryByKey(
  queryKey: QueryKey,
  queryClient: QueryClient,
): Promise<void> {
  await pagePersister?.persistQueryByKey(queryKey, queryClient)
}

/** Asks the browser not to evict this origin's data when space runs low. */
export async function requestPersistentStorage(): Promise<boolean> {
  try {
    return (await navigator.storage?.persist?.()) ?? false
  } catch {
    return false
  }
}
