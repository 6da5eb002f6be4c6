import { keepPreviousData, useQuery } from '@tanstack/vue-query'
import { toValue, type MaybeRefOrGetter } from 'vue'

import { refreshEvery, useWrite } from '@/core/queryHooks'
import { queryKeys } from '@/core/queryKeys'

import { notificationsApi, type NotificationFilters } from './api'
import { MOST_NEWS } from './readMark'

const UNREAD_COUNT_INTERVAL = 15_000

export function useNotifications(filters: MaybeRefOrGetter<NotificationFilters>) {
  return useQuery(() => {
    const current = { ...toValue(filters) }
    return {
      queryKey: queryKeys.notifications.list(current),
      queryFn: ({ signal }) => notificationsApi.getNotifications(current, signal),
      placeholderData: keepPreviousData,
    }
  })
}

export const useUnreadNotificationCount = () =>
  useQuery({
    queryKey: queryKeys.notifications.unreadCount(),
    queryFn: ({ signal }) => notificationsApi.getUnreadCount(signal),
    refetchInterval: refreshEvery(UNREAD_COUNT_INTERVAL),
  })

export const useUnreadNotifications = (enabled: MaybeRefOrGetter<boolean>) =>
  useQuery({
    queryKey: queryKeys.notifications.unread(),
    queryFn: ({ signal }) => notificationsApi.getUnread(MOST_NEWS, signal),
    enabled: () => toValue(enabled),
  })

export const useMarkNotificationsRead = () =>
  useWrite({
    write: notificationsApi.markAsRead,
    ifLost: 'looksItself',
    listStale: () => [
      queryKeys.notifications.unreadCount(),
      queryKeys.notifications.unread(),
      queryKeys.notifications.stats(),
    ],
  })

export const useRemindCheckIn = () =>
  useWrite({
    write: notificationsApi.remindCheckIn,
    ifLost: 'looksItself',
    failure: 'Не удалось отправить напоминание',
  })
