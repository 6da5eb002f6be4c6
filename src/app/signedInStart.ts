import type { QueryClient } from '@tanstack/vue-query'
import { watchEffect } from 'vue'

import { useConnectivity } from '@/core/connectivity'
import { useAuthStore } from '@/identity/authStore'

/** It is loaded with the first confirmed scope: the public pages have no use for it. */
export function startWorkWhenSignedIn(queryClient: QueryClient): void {
  const auth = useAuthStore()
  const { onReconnect } = useConnectivity()

  async function start(): Promise<void> {
    try {
      const { startSignedInWork } = await import('./signedInWork')
      startSignedInWork(queryClient)
    } catch {
      const stopWaiting = onReconnect(() => {
        stopWaiting()
        void start()
      })
    }
  }

  let hasStarted = false
  watchEffect(() => {
    if (hasStarted || !auth.durableAuthorizationScopeId) return
    hasStarted = true
    void start()
  })
}
