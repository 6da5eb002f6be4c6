/*
 * Lets the signed-in client see the schedules of their check-ins and choose the day, time and
 * channel of the reminders. Reading opens due check-ins first, so that the window shown is the
 * next one. Saving stores the settings with the caller's time zone, moves the next check-in to the
 * chosen day and then opens it if that day has come.
 */
import * as z from 'zod'

import { CHECK_IN_FREQUENCY_LABELS, CheckInFrequency } from '@/domain/checkin'
import { ReminderDeliveryMode, type MyCheckinSchedule } from '@/domain/checkinReminder'
import { NotificationType } from '@/domain/notification'

import { createRoutes, found, problem, readBody } from '../api/http'
import { signedInClient } from '../api/people'
import { callerTimeZone, callerToday } from '../api/request'
import { channelsOf } from '../notifications/channels'
import { isSilent } from '../notifications/preferences'
import type { ClientRow } from '../people'
import {
  checkInSchedules,
  checkInTemplates,
  openDueCheckIns,
  schedulesOf,
  windowOpensOn,
  type CheckInSchedule,
} from './checkIns'
import { keepPreferredDay, reminderOf } from './schedules'

/**
 * Days of the week run from 1 to 7. Days of the month stop at 28, so that the chosen day exists in
 * February too. The time is HH:MM on a 24-hour clock.
 */
const settings = z.strictObject({
  dayOfWeek: z.int().min(1).max(7).nullable(),
  dayOfMonth: z.int().min(1).max(28, 'Выберите день от 1 до 28').nullable(),
  localTime: z.string().regex(/^([01]\d|2[0-3]):[0-5]\d$/, 'Выберите время'),
  deliveryModeId: z.enum(ReminderDeliveryMode, 'Выберите канал'),
})

function describe(
  client: ClientRow,
  schedule: CheckInSchedule,
  today: string,
): Omit<MyCheckinSchedule, 'hasTelegram' | 'hasPush'> {
  const { id, templateId, frequencyId, reminder } = schedule
  // Default settings fill in for missing ones here, so isReminderConfigured has to look at the
  // stored reminder itself.
  const { dayOfWeek, dayOfMonth, localTime, deliveryModeId } = reminderOf(schedule)
  const opensOn = windowOpensOn(schedule)
  return {
    id,
    templateName: checkInTemplates.get(templateId)?.name ?? 'Чек-ин',
    frequencyId,
    frequencyName: CHECK_IN_FREQUENCY_LABELS[frequencyId] ?? '',
    nextWindowOpensOn: opensOn < today ? today : opensOn, // paused clients may have a window in the past
    preferredDayOfWeek: dayOfWeek,
    preferredDayOfMonth: dayOfMonth,
    reminderTimeLocal: `${localTime}:00`,
    reminderDeliveryModeId: deliveryModeId,
    isReminderConfigured: reminder !== undefined,
    areExternalNotificationsEnabled: !isSilent(client.id, NotificationType.CheckInPending),
  }
}

export const routes = createRoutes()

routes.get('/my/check-in-schedules', (context) => {
  const client = signedInClient(context)
  const today = callerToday(context)
  openDueCheckIns(client, today)
  const channels = channelsOf(client)
  const own = schedulesOf(client.id).map((row) => ({
    ...describe(client, row, today),
    ...channels,
  }))
  return context.json<MyCheckinSchedule[]>(own)
})

routes.put('/my/check-in-schedules/:id/reminder-settings', async (context) => {
  const client = signedInClient(context)
  const schedule = checkInSchedules.get(context.req.param('id'))
  // A schedule of another client is answered as not found.
  const own = schedule?.clientId === client.id ? schedule : undefined
  const { id, frequencyId } = found(own, 'Расписание')
  const reminder = await readBody(context, settings)
  const { Monthly, Daily } = CheckInFrequency
  const needsWeekday = frequencyId !== Monthly && frequencyId !== Daily
  // The weekday must be present exactly when the frequency needs it: null for a weekly schedule is
  // refused, and so is 3 for a daily or monthly one. The day of the month follows the same rule
  // for monthly schedules.
  if (needsWeekday !== (reminder.dayOfWeek !== null))
    throw problem(400, { detail: 'Выберите день' })
  if ((frequencyId === Monthly) !== (reminder.dayOfMonth !== null)) {
    throw problem(400, { detail: 'Выберите день месяца' })
  }
  const today = callerToday(context)
  // The settings must be stored first, as keepPreferredDay reads them from the table. It may move
  // the opening to today, which is why due check-ins are opened last.
  checkInSchedules.update(id, { reminder: { ...reminder, timeZone: callerTimeZone(context) } })
  keepPreferredDay(id, today)
  openDueCheckIns(client, today)
  return context.body(null, 204)
})
