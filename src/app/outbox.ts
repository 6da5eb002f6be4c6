/*
 * Connects the outbox to the workout results and starts its synchronisation.
 */
import type { QueryClient } from '@tanstack/vue-query'

import { onDelivery, startOutboxSync } from '@/core/outbox'
import { useAuthStore } from '@/identity/authStore'
import { recoverCorrections } from '@/workout/results/changeQueued'
import { useResultWrites } from '@/workout/results/resultWrites'

import './offlineWrites'

export function startOutbox(queryClient: QueryClient): void {
  const auth = useAuthStore()
  const results = useResultWrites()
  onDelivery((delivery, isFromHere) => {
    // Deliveries of another authorization scope are ignored here.
    const isOwn = delivery.op.authorizationScopeId === auth.durableAuthorizationScopeId
    if (isOwn) void results.keepDelivered(delivery, isFromHere)
  })
  void recoverCorrections()
  // Comes after `onDelivery`, so that the listener is in place for the first delivery.
  startOutboxSync(auth, queryClient)
}
