import { apiClient, readJson, readVoid } from '@/core/http'
import type { ClientNotificationCenter } from '@/domain/notification'

const RECENT_SHOWN = 10

export const clientNotificationsApi = {
  getCenter: (): Promise<ClientNotificationCenter> =>
    readJson(apiClient.get('my/notifications/center', { searchParams: { limit: RECENT_SHOWN } })),

  /** Marks what was created before that instant. */
  markAsRead: (beforeUtc: string): Promise<void> =>
    readVoid(apiClient.post('my/notifications/mark-as-read', { json: { beforeUtc } })),
}
