import { QueryClient } from '@tanstack/vue-query'

import { showApiErrorToast } from './errorToast'
import { IdentityBoundMutationCache } from './mutationCache'
import { onboarding } from './queryKeys/onboarding'
import {
  createScopedQueryPersister,
  guardQueryScope,
  isPersistedQuery,
  setQueryPersister,
} from './queryPersistence'

interface QueryIdentity {
  /** Changes with every step of the session. */
  getOwnerKey: () => string
  /** The confirmed authorization scope, under which data is kept on the device. */
  getDurableScope: () => string | null
}

/** The one query client of the page. */
export function createAppQueryClient({ getOwnerKey, getDurableScope }: QueryIdentity): QueryClient {
  const persister = createScopedQueryPersister({ getIdentityId: getDurableScope })
  setQueryPersister(persister)

  const queryClient = new QueryClient({
    mutationCache: new IdentityBoundMutationCache(getOwnerKey, {
      onSuccess() {
        void queryClient.invalidateQueries({ queryKey: onboarding.progress() })
      },
      onError(error, _variables, _prepared, mutation) {
        if (!mutation.options.onError) showApiErrorToast(error, mutation.meta?.failure)
      },
    }),
    defaultOptions: {
      queries: {
        staleTime: 30_000,
        retry: false,
        networkMode: 'online', // a persister would otherwise make them run without a connection
        persister(queryFunction, context, query) {
          const guarded = guardQueryScope(queryFunction, getOwnerKey)
          return isPersistedQuery(query.queryKey)
            ? persister.persisterFn(guarded, context, query)
            : guarded(context)
        },
      },
      mutations: { networkMode: 'always' },
    },
  })

  // A query that waits for the connection has not run, so it could not find what is stored.
  queryClient.getQueryCache().subscribe((event) => {
    const isPaused = event.type === 'updated' && event.action.type === 'pause'
    if (isPaused && isPersistedQuery(event.query.queryKey)) {
      void persister.restorePausedQuery(event.query)
    }
  })

  return queryClient
}
