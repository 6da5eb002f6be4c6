import type { QueryClient } from '@tanstack/vue-query'
import { watch } from 'vue'
import type { Router } from 'vue-router'

import { hasUnsafeWork } from '@/core/unsafeWork'
import { useAuthStore } from '@/identity/authStore'
import { recheckRoute } from '@/identity/guards'

const SHORTEST_PAUSE = 1000
const LONGEST_PAUSE = 60_000

const wait = (milliseconds: number): Promise<void> =>
  new Promise((resolve) => setTimeout(resolve, milliseconds))

/** Lets the first question through at once, and makes those that follow each other wait ever longer. */
function createPace(): () => Promise<void> {
  let pause = 0
  let lastAt = -Infinity
  return async () => {
    const isNew = performance.now() - lastAt > Math.max(2 * pause, SHORTEST_PAUSE)
    pause = isNew ? 0 : Math.min(Math.max(2 * pause, SHORTEST_PAUSE), LONGEST_PAUSE)
    if (pause > 0) await wait(pause)
    lastAt = performance.now()
  }
}

/**
 * Asks the guard of the current page again when the server has to say anew who the person is: after a
 * session has come back online, and when the authorization scope was refused.
 */
export function installGuardReverification(router: Router, queryClient: QueryClient): void {
  const auth = useAuthStore()
  const keepPace = createPace()
  let isAsking = false

  async function ask(): Promise<void> {
    while (auth.isUnconfirmed) {
      await keepPace()
      const answer = await recheckRoute(router.currentRoute.value)
      if (answer === null) return
      if (typeof answer !== 'boolean') await router.replace(answer)
      // A new page may get further, but not at the price of what is unsaved on this one.
      else if (!answer && auth.isUnconfirmed && !hasUnsafeWork()) return location.reload()
    }
    if (!auth.isAuthorizationScopeVerifiedOnline) return
    // What waits for this very word asks by itself.
    void queryClient.invalidateQueries({}, { cancelRefetch: false })
  }
  async function askOnce(): Promise<void> {
    if (!auth.isUnconfirmed || isAsking) return
    isAsking = true
    await ask().finally(() => {
      isAsking = false
    })
  }

  // It may have come back while the first page was loading.
  watch(() => auth.isUnconfirmed, askOnce, { flush: 'sync', immediate: true })
  // An area may have opened before the service's word.
  router.afterEach(askOnce)
}
