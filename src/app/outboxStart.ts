import type { QueryClient } from '@tanstack/vue-query'
import { watchEffect } from 'vue'

import { useConnectivity } from '@/core/connectivity'
import { useAuthStore } from '@/identity/authStore'

const loadOutbox = () => import('@/core/outbox')

/** Only signed-in people have writes to send: the outbox is loaded with the first confirmed scope. */
export function startOutboxWhenSignedIn(queryClient: QueryClient): void {
  const auth = useAuthStore()
  const { onReconnect } = useConnectivity()

  async function start(): Promise<void> {
    try {
      const { startOutboxSync } = await loadOutbox()
      startOutboxSync(auth, queryClient)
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

export async function syncOutbox(): Promise<void> {
  try {
    const { requestOutboxSync } = await loadOutbox()
    await requestOutboxSync()
  } catch {
    // Without a network there is nothing to send; the outbox asks by itself when it is back.
  }
}
