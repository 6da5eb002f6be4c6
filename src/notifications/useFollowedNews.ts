import { useQueryClient } from '@tanstack/vue-query'
import { watch } from 'vue'

import { followNews } from '@/core/queryHooks'
import { queryKeys } from '@/core/queryKeys'
import { NotificationType, type ClientNotificationCenter } from '@/domain/notification'

import { listStaleNews } from './staleNews'

/** Queries that are loading already, as at the start, will contain the news. */
const AT_START = { cancelRefetch: false }

/** Reads again what the client's new notifications and tasks are about. */
export function useClientNews(getCenter: () => ClientNotificationCenter | undefined): void {
  const queryClient = useQueryClient()
  watch(getCenter, (center, before) => {
    if (!center || !before) return
    const known = new Set(before.recentNotifications.map(({ id }) => id))
    const types = center.recentNotifications
      .filter(({ id, isRead }) => !isRead && !known.has(id))
      .map(({ notificationTypeId }) => notificationTypeId)
    if (center.actionCount !== before.actionCount) types.push(NotificationType.CheckInPending)
    if (types.length > 0) followNews(queryClient, listStaleNews('client', types), AT_START)
  })
}

/**
 * Reads again what a trainer's new notifications may be about: their number says nothing more. So only the
 * bell's own list is certainly outdated.
 */
export function useTrainerNews(getCount: () => number | undefined): void {
  const queryClient = useQueryClient()
  watch(getCount, (count, before) => {
    if (!count || before === undefined) return
    followNews(queryClient, [queryKeys.notifications.unread()], AT_START)
    const { CheckInSubmitted, ClientRegistered } = NotificationType
    for (const queryKey of listStaleNews('trainer', [CheckInSubmitted, ClientRegistered])) {
      void queryClient.invalidateQueries({ queryKey }, AT_START)
    }
  })
}
