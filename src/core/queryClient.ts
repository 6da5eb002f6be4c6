import { QueryClient } from '@tanstack/vue-query'

import { getRetryDelay } from './connectivity'
import { isNetworkFailure } from './errors'
import { showApiErrorToast } from './errorToast'
import { registerIdentityBoundStore } from './identityChange'
import { IdentityBoundMutationCache } from './mutationCache'
import { onboarding } from './queryKeys/onboarding'
import { persistQuery, restorePausedQuery, runQuery, setStorageScope } from './queryPersistence'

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
        networkMode: 'online', // a persister would otherwise make them run without a connection
        persister: runQuery,
        // What the service could not answer comes by itself, and troubles it ever less.
        refetchInterval: ({ state }) =>
          isNetworkFailure(state.error) && getRetryDelay(state.errorUpdateCount),
      },
      mutations: { networkMode: 'always' },
    },
  })

  queryClient.getQueryCache().subscribe((event) => {
    if (event.type !== 'updated') return
    if (event.action.type === 'pause') void restorePausedQuery(event.query)
    // After a reload, an answer that a write has made stale must not pass for a fresh one.
    if (event.action.type === 'invalidate') void persistQuery(event.query)
  })

  registerIdentityBoundStore('queries', () => {
    void queryClient.cancelQueries()
    queryClient.clear()
  })
  return queryClient
}
