import type { QueryClient } from '@tanstack/vue-query'
import { watch } from 'vue'
import type { Router } from 'vue-router'

import { AUTHORIZATION_SCOPE_RECONCILE_EVENT } from '@/core/http'
import { useAuthStore } from '@/identity/authStore'
import { createGuardReverifier } from '@/identity/guardReverifier'
import { clientRouteGuard, trainerRouteGuard } from '@/identity/guards'

import { syncOutbox } from './outboxStart'

const GUARDS = [clientRouteGuard, trainerRouteGuard]

/**
 * Asks the guard of the current page again when the server reports another authorization scope, and
 * when a session comes back online that the server has not confirmed yet.
 */
export function installGuardReverification(router: Router, queryClient: QueryClient): void {
  const auth = useAuthStore()

  function getSnapshot() {
    const route = router.currentRoute.value
    const guard = GUARDS.find((each) =>
      route.matched.some(({ beforeEnter }) => beforeEnter === each),
    )
    if (!guard) return null
    return {
      routeKey: route.fullPath,
      ownerKey: auth.requestOwnerKey,
      runGuard: () => guard(route),
    }
  }

  const { request } = createGuardReverifier({
    getSnapshot,
    navigate: (location) => router.replace(location),
    async onVerified(isCurrent) {
      if (isCurrent()) await queryClient.invalidateQueries()
      if (isCurrent()) await syncOutbox()
    },
    onResult(result) {
      if (result === 'blocked' && !auth.durableAuthorizationScopeId) location.reload()
    },
    onError: () => location.reload(),
  })

  window.addEventListener(AUTHORIZATION_SCOPE_RECONCILE_EVENT, () => void request())
  watch(
    () => auth.authMode,
    (mode) => {
      const isUnconfirmed = auth.user !== null && !auth.isAuthorizationScopeVerifiedOnline
      if (mode === 'online' && isUnconfirmed) void request()
    },
    { flush: 'sync', immediate: true }, // it may have come back while the first page was loading
  )
}
