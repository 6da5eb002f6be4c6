import type { QueryClient } from '@tanstack/vue-query'

import { startDraftSync } from '@/client-drafts/start'
import { useAuthStore } from '@/identity/authStore'
import { startPushes } from '@/notifications/pushes'
import { startPushRegistration } from '@/push/start'

import { startOutbox } from './outbox'
import { startRestTimerWhenWanted } from './restTimerStart'
import { getAppRouter } from './router'

/** What goes on behind the pages of signed-in people. */
export function startSignedInWork(queryClient: QueryClient): void {
  startOutbox(queryClient)
  startDraftSync()
  startRestTimerWhenWanted()
  const auth = useAuthStore()
  startPushes(() => auth.durableAuthorizationScopeId, queryClient, getAppRouter())
  startPushRegistration()
}
