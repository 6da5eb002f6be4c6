import type { QueryClient } from '@tanstack/vue-query'

import { startDraftSync } from '@/client-drafts/start'

import { startOutbox } from './outbox'
import { startRestTimerWhenWanted } from './restTimerStart'

/** What goes on behind the pages of signed-in people. */
export function startSignedInWork(queryClient: QueryClient): void {
  startOutbox(queryClient)
  startDraftSync()
  startRestTimerWhenWanted()
}
