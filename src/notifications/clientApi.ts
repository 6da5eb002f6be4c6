/*
 * Describes the HTTP requests behind a client's notifications, preferences and check-in schedules,
 * one function for each request. Each builds its path and body and hands the response to a reader:
 * `readJson` for an object, `readList` for an array, `readVoid` where callers get no result. The
 * functions keep no state; caching and refreshing are left to the query hooks that call them.
 */
import { apiClient, readJson, readList, readVoid } from '@/core/http'
import { pathTo } from '@/core/path'
import type { CheckinReminderSettings, MyCheckinSchedule } from '@/domain/checkinReminder'
import type {
  ActionSnoozeResult,
  ClientNotificationCenter,
  ClientNotificationPage,
  NotificationPreference,
  SnoozePreset,
} from '@/domain/notification'

export interface Snooze {
  notificationId: string
  presetId: SnoozePreset
}

export interface ReminderChange {
  scheduleId: string
  data: CheckinReminderSettings
}

export type PreferenceChange = Pick<NotificationPreference, 'notificationTypeId' | 'isEnabled'>

export const clientNotificationsApi = {
  getHistory: (page: number, pageSize: number): Promise<ClientNotificationPage> =>
    readJson(apiClient.get('my/notifications', { searchParams: { page, pageSize } })),

  getCenter: (limit: number): Promise<ClientNotificationCenter> =>
    readJson(apiClient.get('my/notifications/center', { searchParams: { limit } })),

  /** Marks notifications created before `beforeUtc` as read. */
  markAsRead: (beforeUtc: string): Promise<void> =>
    readVoid(apiClient.post('my/notifications/mark-as-read', { json: { beforeUtc } })),

  // The path names the notification and the body holds only the preset. Unlike the other writes,
  // this one returns an answer, because it carries an outcome.
  snooze: ({ notificationId, presetId }: Snooze): Promise<ActionSnoozeResult> =>
    readJson(
      apiClient.post(pathTo`my/notifications/actions/${notificationId}/snooze`, {
        json: { presetId },
      }),
    ),

  getPreferences: (): Promise<NotificationPreference[]> =>
    readList(apiClient.get('my/notifications/preferences')),

  // The body states the wanted value instead of asking for a toggle, so the stored preference can
  // later be compared with it.
  updatePreference: ({ notificationTypeId, isEnabled }: PreferenceChange): Promise<void> =>
    readVoid(
      apiClient.put(pathTo`my/notifications/preferences/${String(notificationTypeId)}`, {
        json: { isEnabled },
      }),
    ),

  getSchedules: (): Promise<MyCheckinSchedule[]> =>
    readList(apiClient.get('my/check-in-schedules')),

  updateReminder: ({ scheduleId, data }: ReminderChange): Promise<void> =>
    readVoid(
      apiClient.put(pathTo`my/check-in-schedules/${scheduleId}/reminder-settings`, { json: data }),
    ),
}
