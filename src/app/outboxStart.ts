/*
 * Loads the outbox code on demand, once a durable scope exists, and passes its deliveries to the
 * query cache. A failed load is repeated after a reconnection.
 */
import type { QueryClient } from '@tanstack/vue-query'
import { watchEffect } from 'vue'

import { useConnectivity } from '@/core/connectivity'
import { useAuthStore } from '@/identity/authStore'

/** Only signed-in people have writes to send: the outbox is loaded with the first confirmed scope. */
export function startOutboxWhenSignedIn(queryClient: QueryClient): void {
  const auth = useAuthStore()
  const { onReconnect } = useConnectivity()

  async function start(): Promise<void> {
    try {
      const [{ startOutboxSync, onDelivery }, { keepDelivered }] = await Promise.all([
        import('@/core/outbox'),
        import('@/workout/deliveries'),
      ])
      onDelivery((delivery, isFromHere) => {
        const isOwn = delivery.op.authorizationScopeId === auth.durableAuthorizationScopeId
        if (isOwn) void keepDelivered(queryClient, delivery, isFromHere)
      })
      startOutboxSync(auth, queryClient)
    } catch {
      // Stops listening before the new attempt, which adds its own listener if it fails too.
      const stopWaiting = onReconnect(() => {
        stopWaiting()
        void start()
      })
    }
  }

  let hasStarted = false
  watchEffect(() => {
    if (hasStarted || !auth.durableAuthorizationScopeId) return
    // Set before the load ends, so that a later change of scope doesn't start a second outbox.
    hasStarted = true
    void start()
  })
}
