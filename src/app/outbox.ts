import type { QueryClient } from '@tanstack/vue-query'

import { onDelivery, startOutboxSync } from '@/core/outbox'
import { useAuthStore } from '@/identity/authStore'
import { keepDelivered } from '@/workout/deliveries'

export function startOutbox(queryClient: QueryClient): void {
  const auth = useAuthStore()
  onDelivery((delivery, isFromHere) => {
    const isOwn = delivery.op.authorizationScopeId === auth.durableAuthorizationScopeId
    if (isOwn) void keepDelivered(queryClient, delivery, isFromHere)
  })
  startOutboxSync(auth, queryClient)
}
