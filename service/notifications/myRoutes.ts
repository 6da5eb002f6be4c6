/*
 * Serves the signed-in client's own notifications: the overview with open tasks, the paged
 * history, snoozing, marking as read and the switches for each type. Stored notifications come
 * from notificationsOf, whereas tasks are worked out from the check-ins at each request, so the
 * two are joined here. Both reading routes call openDueCheckIns before they look at the check-ins.
 * Each handler starts from signedInClient and uses that client's id for what it reads or changes.
 */
import * as z from 'zod'

import {
  NOTIFICATION_TYPE_LABELS,
  NotificationType,
  SnoozePreset,
  type ActionSnoozeResult,
  type ClientNotification,
  type ClientNotificationCenter,
  type ClientNotificationPage,
  type NotificationPreference,
} from '@/domain/notification'

import { createRoutes, found, readBody, readQuery } from '../api/http'
import { paging, takePage } from '../api/paging'
import { signedInClient } from '../api/people'
import { callerTimeZone, callerToday } from '../api/request'
import { openDueCheckIns, pendingCheckIns } from '../checkIns/checkIns'
import { channelsOf } from './channels'
import { markAsRead, notificationsOf, typeNameOf, type NotificationRow } from './notifications'
import { isSilent, setSilent } from './preferences'
import { actionsOf, snooze, tasksOf } from './tasks'
import { TOLD_TO_CLIENTS } from './titles'

/**
 * Query values arrive as text, so "5" is coerced to 5. Without the parameter the limit is 10, and
 * 0 or 101 is rejected.
 */
const limit = z.coerce.number().int().min(1).max(100).default(10)

/**
 * A stored notification never asks for an action, so the last two fields are fixed. The entries
 * from tasksOf fill them with real values.
 */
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
  // Has to come before actionsOf, so that the answer reflects whatever this call changes in the
  // check-ins.
  openDueCheckIns(client, today)
  const actions = actionsOf(client.id, today)
  const news = notificationsOf(client.id)
  // Counted over the whole list, before the limit cuts it. With 2 actions and 3 unread
  // notifications the badge shows 5, even if the limit is 1.
  const unreadCount = news.filter(({ isRead }) => !isRead).length
  const center: ClientNotificationCenter = {
    actions,
    actionCount: actions.length,
    unreadCount,
    badgeCount: actions.length + unreadCount,
    recentNotifications: news
      .slice(0, readQuery(context, z.strictObject({ limit })).limit)
      .map(describe),
  }
  return context.json(center)
})

routes.get('/my/notifications', (context) => {
  const client = signedInClient(context)
  const today = callerToday(context)
  openDueCheckIns(client, today)
  const request = readQuery(context, z.strictObject(paging(20)))
  const news = notificationsOf(client.id).map(describe)
  const { CheckInSubmitted } = NotificationType
  // A submitted check-in can appear both as a stored notification and as a task. The task is then
  // left out, so that the history shows the event once. An open check-in without such a
  // notification stays.
  const isTold = (id: string): boolean =>
    news.some((item) => item.relatedEntityId === id && item.notificationTypeId === CheckInSubmitted)
  // Both sources have their own order, so the joined list is sorted again, newest first. This must
  // happen before takePage, or the pages would not follow the time.
  const all = [...news, ...tasksOf(client.id, today).filter(({ id }) => !isTold(id))].sort((a, b) =>
    b.createdOnUtc.localeCompare(a.createdOnUtc),
  )
  const { page } = request
  const answer = { items: takePage(all, request), totalCount: all.length, page }
  return context.json<ClientNotificationPage>(answer)
})

routes.post('/my/notifications/actions/:id/snooze', async (context) => {
  const client = signedInClient(context)
  const { presetId } = await readBody(context, z.strictObject({ presetId: z.enum(SnoozePreset) }))
  // Searching only the client's own pending check-ins means that someone else's check-in, or a
  // closed one, is not found.
  const own = pendingCheckIns(client.id).find(({ id }) => id === context.req.param('id'))
  const task = found(own, 'Задача')
  const { hasTelegram, hasPush } = channelsOf(client)
  // Snoozing hides the task until a reminder is due, so it needs a channel that can bring it back
  // to the client's attention. Otherwise nothing is stored, the task stays among the actions, and
  // the outcome is InAppOnly.
  const canRemind =
    (hasTelegram || hasPush) && !isSilent(client.id, NotificationType.CheckInPending)
  const clock = { today: callerToday(context), timeZone: callerTimeZone(context) }
  if (canRemind) snooze(task, presetId, clock)
  return context.json<ActionSnoozeResult>({ outcome: canRemind ? 'Scheduled' : 'InAppOnly' })
})

routes.post('/my/notifications/mark-as-read', async (context) => {
  const client = signedInClient(context)
  const { beforeUtc } = await readBody(context, z.strictObject({ beforeUtc: z.iso.datetime() }))
  // Only notifications strictly earlier than beforeUtc are marked, so those that arrive after the
  // client's list was loaded can stay unread.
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
  // Text that isn't a number becomes NaN, which equals no type. Types that only trainers get are
  // not found either.
  const type = found(
    TOLD_TO_CLIENTS.find((type) => type === id),
    'Вид уведомлений',
  )
  const { isEnabled } = await readBody(context, z.strictObject({ isEnabled: z.boolean() }))
  // The store keeps the types that are switched off, hence the negation. A client without a stored
  // row has every type enabled.
  setSilent(client.id, type, !isEnabled)
  return context.body(null, 204)
})
