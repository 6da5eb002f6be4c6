import { createNativeDoor } from './nativeDoor'

interface Permission {
  receive: string
}

export interface TappedPush {
  /** Given by the push service. */
  id?: string
  title?: string
  body?: string
  data?: unknown
}

interface NativePushEvent {
  notification: TappedPush
}

interface NotificationChannel {
  id: string
  name: string
  description: string
  importance: 4
  visibility: 1
  lights: boolean
  vibration: boolean
}

/** The push client within the native shells. */
export interface NativePush {
  checkPermissions: () => Promise<Permission>
  requestPermissions: () => Promise<Permission>
  getToken: () => Promise<{ token: string }>
  deleteToken: () => Promise<void>
  removeAllDeliveredNotifications: () => Promise<void>
  /** Android only. */
  createChannel: (channel: NotificationChannel) => Promise<void>
  /**
   * "Received" events come while the application is in the foreground; otherwise only taps are reported.
   */
  addListener: (
    event: 'notificationReceived' | 'notificationActionPerformed' | 'tokenReceived',
    listener: (event: NativePushEvent) => void,
  ) => unknown
}

export const [provideNativePush, getNativePush] = createNativeDoor<NativePush>()
