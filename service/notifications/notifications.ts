import { NOTIFICATION_TYPE_LABELS, type NotificationType } from '@/domain/notification'

import { idFor } from '../ids'
import type { ClientRow } from '../people'
import { pushNews } from '../push/news'
import { table, type Row } from '../store'
import { TITLES, type ToldTo } from './titles'

/** A notification to a trainer or client, about a client. */
export interface NotificationRow extends Row {
  /** The id of the trainer or client who gets the notification. */
  readerId: string
  notificationTypeId: NotificationType
  title: string
  body: string
  createdOnUtc: string
  relatedClientId: string
  relatedEntityId: string | null
  isRead: boolean
}

export const notifications = table<NotificationRow>('notifications')

interface Happening<Type = NotificationType> {
  type: Type
  /** Only one notification is created for each occasion. */
  occasion: string
}

interface News<Type> extends Happening<Type> {
  body: string
  /** The notification's time. Default: now. */
  at?: string
  /** The id of the record that the notification opens. */
  entityId?: string
}

const idOf = (readerId: string, client: ClientRow, { type, occasion }: Happening): string =>
  idFor('notification', readerId, client.id, type, occasion)

interface Told extends News<NotificationType> {
  title: string
}

function tell(readerId: string, client: ClientRow, news: Told, isRead = false): void {
  const { type, title, body, at = new Date().toISOString(), entityId = null } = news
  const id = idOf(readerId, client, news)
  if (notifications.get(id)) return
  const notification = notifications.put({
    id,
    readerId,
    notificationTypeId: type,
    title,
    body,
    createdOnUtc: at,
    relatedClientId: client.id,
    relatedEntityId: entityId,
    isRead,
  })
  if (!isRead) pushNews(client, notification)
}

export const tellClient = (client: ClientRow, news: News<ToldTo<'client'>>): void =>
  tell(client.id, client, { ...news, title: TITLES[news.type].client })

export type TrainerNews = News<ToldTo<'trainer'>>

const toTrainer = (news: TrainerNews): Told => ({ ...news, title: TITLES[news.type].trainer })

export const tellTrainer = (client: ClientRow, news: TrainerNews): void =>
  tell(client.trainerId, client, toTrainer(news))

/** Adds a notification that counts as read already, for news that need no push. */
export const noteForTrainer = (client: ClientRow, news: TrainerNews): void =>
  tell(client.trainerId, client, toTrainer(news), true)

/** Deletes the notifications of a reverted event. */
export function takeBack(client: ClientRow, happening: Happening): void {
  for (const readerId of [client.id, client.trainerId]) {
    notifications.remove(idOf(readerId, client, happening))
  }
}

/** The notifications of a trainer or client, newest first. */
export function notificationsOf(readerId: string): NotificationRow[] {
  return notifications
    .filter((notification) => notification.readerId === readerId)
    .sort((a, b) => b.createdOnUtc.localeCompare(a.createdOnUtc))
}

export function markAsRead(readerId: string, beforeUtc: string): void {
  for (const { id, createdOnUtc, isRead } of notificationsOf(readerId)) {
    if (!isRead && Date.parse(createdOnUtc) < Date.parse(beforeUtc)) {
      notifications.update(id, { isRead: true })
    }
  }
}

export const typeNameOf = ({ notificationTypeId }: NotificationRow): string =>
  NOTIFICATION_TYPE_LABELS[notificationTypeId]
