import { QueryClient } from '@tanstack/vue-query'

import { showApiErrorToast } from './errorToast'
import { registerIdentityBoundStore } from './identityChange'
import { IdentityBoundMutationCache } from './mutationCache'
import { refreshEvery } from './queryHooks'
import { onboarding } from './queryKeys/onboarding'
import {
  dateAnswer,
  persistQuery,
  restorePausedQuery,
  runQuery,
  setStorageScope,
} from './queryPersistence'

let current: QueryClient | undefined

/** For what runs outside of components. */
export function getAppQueryClient(): QueryClient {
  if (!current) throw new Error('Query client is not initialized')
  return current
}

/** The one query client of the page. Data is kept on the device under the confirmed scope. */
export function createAppQueryClient(
  getDurableScope: () => string | null = () => null,
): QueryClient {
  setStorageScope(getDurableScope)
  const queryClient = new QueryClient({
    mutationCache: new IdentityBoundMutationCache({
      onSuccess() {
        void queryClient.invalidateQueries({ queryKey: onboarding.progress() })
      },
      onError(error, _variables, _prepared, mutation) {
        const failure = mutation.meta?.failure
        if (mutation.options.onError || failure === null) return
        showApiErrorToast(error, typeof failure === 'function' ? failure(error) : failure)
      },
    }),
    defaultOptions: {
      queries: {
        staleTime: 30_000,
        retry: false,
        shallow: true, // answers are only read, and years of weighings are slow to watch one by one
        networkMode: 'online', // a persister would otherwise make them run without a connection
        persister: runQuery,
        refetchInterval: refreshEvery(false),
      },
      mutations: { networkMode: 'always' },
    },
  })

  queryClient.getQueryCache().subscribe((event) => {
    if (event.type !== 'updated') return
    const { query, action } = event
    if (action.type === 'pause') void restorePausedQuery(query)
    // After a reload, an answer that a write has made stale must not pass for a fresh one.
    if (action.type === 'invalidate') void persistQuery(query)
    if (action.type === 'success' && !action.manual) dateAnswer(query)
    // Only failures in a row make the waits longer.
    const hasRecovered = action.type === 'success' && query.state.errorUpdateCount > 0
    if (hasRecovered) query.setState({ errorUpdateCount: 0 })
  })

  registerIdentityBoundStore('queries', () => {
    void queryClient.cancelQueries()
    queryClient.clear()
  })
  current = queryClient
  return queryClient
}
