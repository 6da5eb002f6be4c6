/*
 * Turns one push into a refresh: the recipient decides between client and trainer, and
 * `followNews` gets the bell's keys plus those for the notification type.
 */
import type { QueryClient } from '@tanstack/vue-query'

import { followNews } from '@/core/queryHooks'

import { isForClient } from './pushRoute'
import { BELL, listStaleNews } from './staleNews'
import type { PushData } from './worker/push'

/** Reads again what a push says has changed. */
export function followPush(queryClient: QueryClient, data: PushData): void {
  const reader = isForClient(data) ? 'client' : 'trainer'
  followNews(queryClient, [
    ...BELL[reader],
    ...listStaleNews(reader, [Number(data.notificationTypeId)]),
  ])
}
