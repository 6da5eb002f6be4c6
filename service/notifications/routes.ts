/*
 * Serves the signed-in trainer's notifications, with filters, paging, an unread list and its
 * count, and lets a check-in reminder be sent by hand. The reading routes all start from
 * notificationsOf, which returns the newest first, and narrow that list in memory. The reminder
 * route works on the check-in instead: it stores the time of the last reminder there, and that
 * time decides when the next one is allowed.
 */
import * as z from 'zod'

import type { CheckinReminderResult } from '@/domain/checkin'
import type { TrainerNotification, TrainerNotificationPage } from '@/domain/notification'

import { createRoutes, found, problem, readBody, readQuery } from '../api/http'
import { reachableClient } from '../api/ownClient'
import { paging, takePage } from '../api/paging'
import { signedInTrainer } from '../api/people'
import { checkIns } from '../checkIns/checkIns'
import { isTelegramConnected } from '../telegram/telegram'
import { tellOfReminder } from './events'
import { markAsRead, notificationsOf, typeNameOf, type NotificationRow } from './notifications'

/**
 * Four hours in milliseconds, the unit of Date.parse and Date.now.
 */
const REMINDER_PAUSE = 4 * 60 * 60 * 1000

const Status = { Unread: 1, Read: 2 } as const

const id = z.coerce.number().int()

/**
 * A single type id is wrapped into a list, so 3 becomes [3] and the handler deals with lists only.
 * The default empty list means no filter by type.
 */
const filters = z.strictObject({
  ...paging(25),
  statusId: id.optional(),
  notificationTypeIds: z.union([z.array(id), id.transform((id) => [id])]).default([]),
  relatedClientId: z.string().optional(),
})

/**
 * Leaves out the reader's id and the read flag, and passes on all other fields of the row. A field
 * added to NotificationRow would therefore also reach the trainer's answer.
 */
function describe(row: NotificationRow): TrainerNotification {
  const { readerId: _, isRead: __, ...notification } = row
  return { ...notification, notificationTypeName: typeNameOf(row) }
}

export const routes = createRoutes()

routes.get('/notifications', (context) => {
  const trainer = signedInTrainer(context)
  const { statusId, notificationTypeIds, relatedClientId, ...page } = readQuery(context, filters)
  // The filters must all match, and one that is absent lets everything through. The total is taken
  // from this list before paging, so it counts the matches on all pages.
  const matching = notificationsOf(trainer.id).filter(
    (notification) =>
      (statusId === undefined || notification.isRead === (statusId === Status.Read)) &&
      (notificationTypeIds.length === 0 ||
        notificationTypeIds.includes(notification.notificationTypeId)) &&
      (relatedClientId === undefined || notification.relatedClientId === relatedClientId),
  )
  const answer: TrainerNotificationPage = {
    items: takePage(matching, page).map(describe),
    totalCount: matching.length,
  }
  return context.json(answer)
})

routes.get('/notifications/unread', (context) => {
  const unread = notificationsOf(signedInTrainer(context).id).filter(({ isRead }) => !isRead)
  const { limit } = readQuery(context, z.strictObject({ limit: id.min(1).max(100).default(10) }))
  return context.json(unread.slice(0, limit).map(describe))
})

routes.get('/notifications/unread/count', (context) => {
  const unread = notificationsOf(signedInTrainer(context).id).filter(({ isRead }) => !isRead)
  return context.json(unread.length)
})

routes.post('/notifications/mark-as-read', async (context) => {
  const trainer = signedInTrainer(context)
  const { beforeUtc } = await readBody(context, z.strictObject({ beforeUtc: z.iso.datetime() }))
  markAsRead(trainer.id, beforeUtc)
  return context.body(null, 204)
})

routes.post('/notifications/check-ins/:id/remind', (context) => {
  const checkIn = found(checkIns.get(context.req.param('id')), 'Чек-ин')
  const client = reachableClient(context, checkIn.clientId)
  // Only an open check-in can be reminded of. A submitted or missed one ends here with a 409,
  // before anything is stored or sent.
  if (checkIn.status !== 'pending') throw problem(409, { detail: 'Этот чек-ин уже закрыт' })

  // After a reminder at 10:00 the next one is allowed from 14:00. A request at 13:00 gets Cooldown
  // with 14:00 as the time to try again.
  const nextAllowedAt = Date.parse(checkIn.remindedOnUtc ?? '') + REMINDER_PAUSE
  let result: CheckinReminderResult
  // A comparison with NaN is false, so a time that can't be parsed doesn't block the reminder.
  if (nextAllowedAt > Date.now()) {
    result = { outcome: 'Cooldown', nextAllowedAtUtc: new Date(nextAllowedAt).toISOString() }
  } else {
    const remindedOnUtc = new Date().toISOString()
    // The same instant starts the next pause and goes to tellOfReminder, so the check-in and the
    // notification agree.
    checkIns.update(checkIn.id, { remindedOnUtc })
    tellOfReminder(client, checkIn, remindedOnUtc)
    // The connection only affects the reported outcome: tellOfReminder has been called in either
    // case.
    result = isTelegramConnected(client.accountId)
      ? { outcome: 'Sent', channel: 'Telegram' }
      : { outcome: 'InAppOnly' }
  }
  return context.json(result)
})
