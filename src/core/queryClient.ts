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

/** The query client for code outside of components. */
export function getAppQueryClient(): QueryClient {
  if (!current) throw new Error('Query client is not initialized')
  return current
}

/**
 * Creates the page's query client. Answers are stored on the device for the confirmed authorization scope.
 */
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
        shallow: true, // answers are read-only, and deep reactivity is slow for large lists
        networkMode: 'online', // with a persister the default would run queries without a connection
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
    // Store the mark too, so that an invalidated answer isn't taken for a fresh one after a reload.
    if (action.type === 'invalidate') void persistQuery(query)
    if (action.type === 'success' && !action.manual) dateAnswer(query)
    // Reset the counter, since only consecutive failures lengthen the pauses.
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
