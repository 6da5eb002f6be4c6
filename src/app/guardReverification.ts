import type { QueryClient } from '@tanstack/vue-query'
import { watch } from 'vue'
import type { Router } from 'vue-router'

import { hasUnsafeWork } from '@/core/unsafeWork'
import { useAuthStore } from '@/identity/authStore'
import { clientRouteGuard, trainerRouteGuard } from '@/identity/guards'

const GUARDS = [clientRouteGuard, trainerRouteGuard]
const RETRY_DELAY = 5000

const wait = (milliseconds: number): Promise<void> =>
  new Promise((resolve) => setTimeout(resolve, milliseconds))

/**
 * Asks the guard of the current page again when the server has to say anew who the person is: after a
 * session has come back online, and when the authorization scope was refused.
 */
export function installGuardReverification(router: Router, queryClient: QueryClient): void {
  const auth = useAuthStore()
  let isAsking = false

  const findGuard = () =>
    GUARDS.find((guard) =>
      router.currentRoute.value.matched.some(({ beforeEnter }) => beforeEnter === guard),
    )

  async function ask(): Promise<void> {
    // Public pages ask by themselves, where it matters to them.
    for (let guard = findGuard(); guard && auth.isUnconfirmed; guard = findGuard()) {
      const answer = await guard(router.currentRoute.value)
      if (typeof answer !== 'boolean') await router.replace(answer)
      else if (!answer && auth.isUnconfirmed) {
        // A new page may get further, but not at the price of what is unsaved on this one.
        if (!hasUnsafeWork()) return location.reload()
        await wait(RETRY_DELAY)
      }
    }
    if (auth.isAuthorizationScopeVerifiedOnline) void queryClient.invalidateQueries()
  }

  watch(
    () => auth.isUnconfirmed,
    async (isUnconfirmed) => {
      if (!isUnconfirmed || isAsking) return
      isAsking = true
      await ask().finally(() => {
        isAsking = false
      })
    },
    { flush: 'sync', immediate: true }, // it may have come back while the first page was loading
  )
}
