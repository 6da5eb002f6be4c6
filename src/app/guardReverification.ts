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

/** Delays repeated calls with growing pauses; the first call isn't delayed. */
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
 * Runs the current page's guard again whenever the identity needs a new confirmation by the server: when an
 * offline session comes online, and when the authorization scope was refused.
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
      // A reload may help, but only if no unsaved input would be lost.
      else if (!answer && auth.isUnconfirmed && !hasUnsafeWork()) return location.reload()
    }
    if (!auth.isAuthorizationScopeVerifiedOnline) return
    // Only what is old: people often come back for moments, in which their own writes must get through.
    // cancelRefetch: queries that waited for this confirmation are already running.
    void queryClient.refetchQueries({ type: 'active', stale: true }, { cancelRefetch: false })
  }
  async function askOnce(): Promise<void> {
    if (!auth.isUnconfirmed || isAsking) return
    isAsking = true
    await ask().finally(() => {
      isAsking = false
    })
  }

  // immediate: the session may have come online while the first page was loading.
  watch(() => auth.isUnconfirmed, askOnce, { flush: 'sync', immediate: true })
  // Check again after each navigation: the page may have opened before the service confirmed the identity.
  router.afterEach(askOnce)
}
