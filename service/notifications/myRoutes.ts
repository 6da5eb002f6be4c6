import * as z from 'zod'

import {
  NOTIFICATION_TYPE_LABELS,
  type ClientNotification,
  type ClientNotificationAction,
  type ClientNotificationCenter,
  type NotificationPreference,
} from '@/domain/notification'

import { createRoutes, found, readBody, readQuery } from '../api/http'
import { signedInClient } from '../api/people'
import { callerToday } from '../api/request'
import { openDueCheckIns, pendingCheckIns } from '../checkIns/checkIns'
import { formatDate } from './events'
import { markAsRead, notificationsOf, typeNameOf, type NotificationRow } from './notifications'
import { isSilent, setSilent } from './preferences'
import { TOLD_TO_CLIENTS } from './titles'

const limit = z.coerce.number().int().min(1).max(100).default(10)

function actionsOf(clientId: string, today: string): ClientNotificationAction[] {
  return pendingCheckIns(clientId).map(({ id, dueDate }) => ({
    id,
    title: dueDate < today ? 'Чек-ин просрочен' : 'Пора заполнить чек-ин',
    body: `Срок: ${formatDate(dueDate)}`,
    relatedEntityId: id,
    actionUrl: null,
    actionLabel: 'Заполнить чек-ин',
  }))
}

function describe(row: NotificationRow): ClientNotification {
  const { id, notificationTypeId, title, body, createdOnUtc, relatedEntityId, isRead } = row
  return {
    id,
    notificationTypeId,
    notificationTypeName: typeNameOf(row),
    title,
    body,
    createdOnUtc,
    relatedEntityId,
    isRead,
    requiresAction: false,
    resolvedOnUtc: null,
  }
}

export const routes = createRoutes()

routes.get('/my/notifications/center', (context) => {
  const client = signedInClient(context)
  const today = callerToday(context)
  openDueCheckIns(client, today)
  const actions = actionsOf(client.id, today)
  const news = notificationsOf(client.id)
  const unreadCount = news.filter(({ isRead }) => !isRead).length
  const center: ClientNotificationCenter = {
    actions,
    actionCount: actions.length,
    unreadCount,
    badgeCount: actions.length + unreadCount,
    recentNotifications: news.slice(0, readQuery(context, z.object({ limit })).limit).map(describe),
  }
  return context.json(center)
})

routes.post('/my/notifications/mark-as-read', async (context) => {
  const client = signedInClient(context)
  const { beforeUtc } = await readBody(context, z.object({ beforeUtc: z.iso.datetime() }))
  markAsRead(client.id, beforeUtc)
  return context.body(null, 204)
})

routes.get('/my/notifications/preferences', (context) => {
  const client = signedInClient(context)
  const preferences = TOLD_TO_CLIENTS.map((type): NotificationPreference => ({
    notificationTypeId: type,
    notificationTypeName: NOTIFICATION_TYPE_LABELS[type],
    isEnabled: !isSilent(client.id, type),
  }))
  return context.json(preferences)
})

routes.put('/my/notifications/preferences/:type', async (context) => {
  const client = signedInClient(context)
  const id = Number(context.req.param('type'))
  const type = found(
    TOLD_TO_CLIENTS.find((type) => type === id),
    'Вид уведомлений',
  )
  const { isEnabled } = await readBody(context, z.object({ isEnabled: z.boolean() }))
  setSilent(client.id, type, !isEnabled)
  return context.body(null, 204)
})
