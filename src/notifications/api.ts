/*
 * Sends the trainer's notification requests and types their answers. The reading methods take a
 * signal with which the caller can abort them; the two that change something do not.
 */
import { apiClient, readJson, readList, readVoid, toSearchParams } from '@/core/http'
import { pathTo } from '@/core/path'
import type { CheckinReminderResult } from '@/domain/checkin'
import type { TrainerNotification, TrainerNotificationPage } from '@/domain/notification'

export interface NotificationFilters {
  page?: number
  pageSize?: number
  statusId?: number
  notificationTypeIds?: readonly number[]
  relatedClientId?: string
}

export const notificationsApi = {
  getNotifications(
    { page, pageSize, statusId, ...others }: NotificationFilters,
    signal?: AbortSignal,
  ): Promise<TrainerNotificationPage> {
    // Zero counts as not given: a page of 0 becomes null like a missing one, while 2 stays 2. The
    // type ids and the client's id are passed on unchanged.
    const searchParams = toSearchParams({
      page: page || null,
      pageSize: pageSize || null,
      statusId: statusId || null,
      ...others,
    })
    return readJson(apiClient.get('notifications', { searchParams, signal }))
  },

  getUnreadCount: (signal?: AbortSignal): Promise<number> =>
    readJson(apiClient.get('notifications/unread/count', { signal })),

  getUnread: (limit: number, signal?: AbortSignal): Promise<TrainerNotification[]> =>
    readList(apiClient.get('notifications/unread', { searchParams: { limit }, signal })),

  /** Marks notifications created before `beforeUtc` as read. */
  markAsRead: (beforeUtc: string): Promise<void> =>
    readVoid(apiClient.post('notifications/mark-as-read', { json: { beforeUtc } })),

  // Unlike `markAsRead`, this has an answer worth reading: the result tells the caller what became
  // of the reminder.
  remindCheckIn: (checkInId: string): Promise<CheckinReminderResult> =>
    readJson(apiClient.post(pathTo`notifications/check-ins/${checkInId}/remind`)),
}
