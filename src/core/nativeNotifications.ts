import { createNativeDoor } from './nativeDoor'

export interface LocalNotification {
  id: number
  title: string
  body: string
  channelId: string
  /** Without one, iPhones show the notification silently. A name without a file plays the system's sound. */
  sound: string
  schedule: { at: Date; allowWhileIdle: boolean }
  /** If true while Android doesn't allow it, the plugin opens a system page before it schedules. */
  isExactNotification: boolean
  /** Data for the listener that is called when the notification is tapped. */
  extra: unknown
  autoCancel: boolean
}

interface NotificationChannel {
  id: string
  name: string
  description: string
  importance: 4
  visibility: 1
  vibration: boolean
}

interface Permission {
  display: string
}

interface ExactAlarms {
  exact_alarm: string
}

/** Notifications that the device shows at a set time. */
export interface NativeNotifications {
  checkPermissions: () => Promise<Permission>
  requestPermissions: () => Promise<Permission>
  /** Android only, like the next two. */
  createChannel: (channel: NotificationChannel) => Promise<void>
  checkExactNotificationSetting: () => Promise<ExactAlarms>
  changeExactNotificationSetting: () => Promise<ExactAlarms>
  schedule: (options: { notifications: LocalNotification[] }) => Promise<unknown>
  cancel: (options: { notifications: { id: number }[] }) => Promise<void>
  addListener: (
    event: 'localNotificationActionPerformed',
    listener: (action: { notification: { extra?: unknown } }) => void,
  ) => unknown
}

export const [provideNativeNotifications, getNativeNotifications] =
  createNativeDoor<NativeNotifications>()
