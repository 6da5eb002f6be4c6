/*
 * Wraps the notification requests in Vue Query, with the unread count polled and the unread items
 * loaded only while enabled. Reads pass on the query's abort signal, so a cancelled query can end
 * its request. Writes go through a shared helper, and the reminder adds its own rule for repeated
 * attempts.
 */
import { keepPreviousData, useQuery } from '@tanstack/vue-query'
import { toValue, type MaybeRefOrGetter } from 'vue'

import { SENDINGS } from '@/core/lostAnswers'
import { refreshEvery, useWrite } from '@/core/queryHooks'
import { queryKeys } from '@/core/queryKeys'
import type { CheckinReminderResult } from '@/domain/checkin'

import { notificationsApi, type NotificationFilters } from './api'
import { MOST_NEWS } from './readMark'

const UNREAD_COUNT_INTERVAL = 15_000

export function useNotifications(filters: MaybeRefOrGetter<NotificationFilters>) {
  return useQuery(() => {
    // Spreading reads every filter, so Vue tracks each of them, and the copy keeps key and request
    // on the same values if a field is reassigned later.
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
    failure: null,
  })

/** After a lost answer, the refusal of a second reminder shows that the first one was sent. */
function remind(checkinId: string): Promise<CheckinReminderResult> {
  // Declared outside the callback, so that it outlasts a single attempt.
  let isRepeated = false
  return SENDINGS.sendAgain(async () => {
    // Read before the flag is set: the first attempt sees false, so its 'Cooldown' is passed on as
    // a real refusal. From the second attempt on, the same outcome becomes 'Sent'.
    const wasSent = isRepeated
    isRepeated = true
    const result = await notificationsApi.remindCheckIn(checkinId)
    return wasSent && result.outcome === 'Cooldown' ? { outcome: 'Sent' } : result
  })
}

export const useRemindCheckIn = () =>
  useWrite({
    write: remind,
    ifLost: 'looksItself',
    failure: 'Не удалось отправить напоминание',
  })
