export interface TrainerNotification {
  id: string
  notificationTypeId: number
  notificationTypeName: string
  title: string
  body: string
  createdOnUtc: string
  relatedClientId: string | null
  relatedEntityId: string | null
}

export interface TrainerNotificationPage {
  items: TrainerNotification[]
  totalCount: number
}

/** Something that waits for the client, such as a check-in to fill in. */
export interface ClientNotificationAction {
  id: string
  title: string
  body: string
  /** Of the check-in to fill in. */
  relatedEntityId: string | null
  actionUrl: string | null
  actionLabel: string | null
}

export interface ClientNotification {
  id: string
  notificationTypeId: number
  notificationTypeName: string
  title: string
  body: string
  createdOnUtc: string
  isRead: boolean
  requiresAction: boolean
  resolvedOnUtc: string | null
}

export interface ClientNotificationCenter {
  actions: ClientNotificationAction[]
  actionCount: number
  unreadCount: number
  badgeCount: number
  recentNotifications: ClientNotification[]
}
