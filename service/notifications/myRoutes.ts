import * as z from 'zod'

import {
  NOTIFICATION_TYPE_LABELS,
  NotificationType,
  type ClientNotification,
  type ClientNotificationAction,
  type ClientNotificationCenter,
} from '@/domain/notification'

import { createRoutes, readBody, readQuery } from '../api/http'
import { signedInClient } from '../api/people'
import { callerToday } from '../api/request'
import { checkIns, openDueCheckIns, pendingCheckIns } from '../checkIns/checkIns'
import { readMarks } from './notifications'

const limit = z.coerce.number().int().min(1).max(100).default(10)

const formatDate = (date: string): string =>
  new Date(date).toLocaleDateString('ru', { day: 'numeric', month: 'long', timeZone: 'UTC' })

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

/** What the trainer has answered, newest first. */
function newsOf(clientId: string): ClientNotification[] {
  const readUntil = readMarks.get(clientId)?.readUntil ?? ''
  const type = NotificationType.CheckInFeedback
  return checkIns
    .filter((checkIn) => checkIn.clientId === clientId)
    .flatMap(({ id, feedback }) => {
      if (!feedback) return []
      const { text, givenOnUtc } = feedback
      return {
        id: `feedback-${id}`,
        notificationTypeId: type,
        notificationTypeName: NOTIFICATION_TYPE_LABELS[type] ?? '',
        title: 'Тренер ответил на ваш чек-ин',
        body: text,
        createdOnUtc: givenOnUtc,
        isRead: givenOnUtc < readUntil,
        requiresAction: false,
        resolvedOnUtc: null,
      }
    })
    .sort((a, b) => b.createdOnUtc.localeCompare(a.createdOnUtc))
}

export const routes = createRoutes()

routes.get('/my/notifications/center', (context) => {
  const client = signedInClient(context)
  const today = callerToday(context)
  openDueCheckIns(client, today)
  const actions = actionsOf(client.id, today)
  const news = newsOf(client.id)
  const unreadCount = news.filter(({ isRead }) => !isRead).length
  const center: ClientNotificationCenter = {
    actions,
    actionCount: actions.length,
    unreadCount,
    badgeCount: actions.length + unreadCount,
    recentNotifications: news.slice(0, readQuery(context, z.object({ limit })).limit),
  }
  return context.json(center)
})

routes.post('/my/notifications/mark-as-read', async (context) => {
  const { id } = signedInClient(context)
  const { beforeUtc } = await readBody(context, z.object({ beforeUtc: z.iso.datetime() }))
  readMarks.put({ id, readUntil: new Date(beforeUtc).toISOString() })
  return context.body(null, 204)
})
