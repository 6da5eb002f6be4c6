/*
 * Checks once a second whether clients with a registered push device have check-ins to open or
 * reminders to send. The work is listed per schedule in that schedule's time zone: opening comes
 * first, and a new check-in's reminder is considered on a later tick. announcedOnUtc on the row
 * keeps a reminder from being repeated, unless the client postpones it to a later time.
 */
import { randomUUID } from 'node:crypto'

import { ReminderDeliveryMode } from '@/domain/checkinReminder'
import { NotificationType } from '@/domain/notification'

import { dateIn, timeZoneOf } from '../api/request'
import { addDays, instantOf } from '../dates'
import { channelsOf } from '../notifications/channels'
import { formatDate } from '../notifications/events'
import { titleOf } from '../notifications/tasks'
import { clientOf, type ClientRow } from '../people'
import { pushNews } from '../push/news'
import { pushRegistrations } from '../push/registrations'
import type { Store } from '../store'
import {
  checkIns,
  daysOpen,
  isAway,
  openDueCheckIns,
  pendingCheckIns,
  schedulesOf,
  windowOpensOn,
  type CheckInRow,
  type CheckInSchedule,
} from './checkIns'
import { reminderOf } from './schedules'

const SECOND = 1000
/** Reminders that are late by more than these milliseconds are skipped. */
const PATIENCE = 3_600_000

/**
 * The zone saved with the reminder settings comes before the client's general one.
 */
const zoneOf = (client: ClientRow, { reminder }: CheckInSchedule): string =>
  reminder?.timeZone ?? timeZoneOf(client)

/** The time of the reminder: on the opening day, or the time until which the client has postponed it. */
function momentOf(client: ClientRow, schedule: CheckInSchedule, checkIn: CheckInRow): number {
  // A postponed check-in ignores the opening day and the reminder time.
  if (checkIn.snoozedUntilUtc) return Date.parse(checkIn.snoozedUntilUtc)
  // The opening day is counted back from this check-in's own due date, because the schedule's
  // nextDueDate already belongs to the following one.
  const opensOn = addDays(checkIn.dueDate, -daysOpen(schedule.frequencyId))
  return instantOf(opensOn, reminderOf(schedule).localTime, zoneOf(client, schedule)).getTime()
}

function isDue(client: ClientRow, schedule: CheckInSchedule, checkIn: CheckInRow): boolean {
  const moment = momentOf(client, schedule, checkIn)
  const lateness = Date.now() - moment
  // A check-in that was never announced gives NaN here.
  const lastTime = Date.parse(checkIn.announcedOnUtc ?? '')
  // Comparing with NaN is false, so the negated test lets a first reminder through. After a
  // reminder at 08:30 and a postponement to 12:00, the last time is earlier than the new moment,
  // and the reminder becomes due again.
  return lateness >= 0 && lateness < PATIENCE && !(lastTime >= moment)
}

/** Whether the reminder is a push. Others go to the messenger, which the local service can't reach. */
function goesByPush(client: ClientRow, schedule: CheckInSchedule): boolean {
  const { Auto, Push } = ReminderDeliveryMode
  const { deliveryModeId } = reminderOf(schedule)
  // Auto means a push just for clients without Telegram.
  return deliveryModeId === Push || (deliveryModeId === Auto && !channelsOf(client).hasTelegram)
}

function remind(client: ClientRow, schedule: CheckInSchedule, checkIn: CheckInRow): void {
  // The time is noted even when no push follows. Otherwise the same check-in would be listed again
  // each second until the hour of patience ends.
  checkIns.update(checkIn.id, { announcedOnUtc: new Date().toISOString() })
  if (!goesByPush(client, schedule)) return
  pushNews(client, {
    id: randomUUID(),
    readerId: client.id,
    notificationTypeId: NotificationType.CheckInPending,
    relatedClientId: client.id,
    relatedEntityId: checkIn.id,
    title: titleOf(checkIn, dateIn(zoneOf(client, schedule), new Date())),
    body: `Срок: ${formatDate(checkIn.dueDate)}`,
  })
}

/** Functions that open the schedule's next check-in, or send reminders that are due. */
function listWork(client: ClientRow, schedule: CheckInSchedule): (() => void)[] {
  const today = dateIn(zoneOf(client, schedule), new Date())
  // While a window is waiting to open, the schedule's former check-in gets no reminder, since
  // opening turns it into a missed one.
  if (windowOpensOn(schedule) <= today) return [() => openDueCheckIns(client, today)]
  return pendingCheckIns(client.id)
    .filter(({ templateId }) => templateId === schedule.templateId)
    .filter((checkIn) => isDue(client, schedule, checkIn))
    .map((checkIn) => () => remind(client, schedule, checkIn))
}

/** The same for all schedules of clients with a device for pushes. */
function listAllWork(): (() => void)[] {
  // The set keeps an account with several devices from being listed more than once.
  const accountIds = new Set(pushRegistrations.all().map(({ accountId }) => accountId))
  return [...accountIds].flatMap((accountId) => {
    const client = clientOf(accountId)
    if (!client || isAway(client)) return []
    return schedulesOf(client.id).flatMap((schedule) => listWork(client, schedule))
  })
}

export function sendDueReminders(store: Store): void {
  async function sendAll(): Promise<void> {
    // This first look avoids a transaction on ticks without work. Inside the transaction the list
    // is built again, because the rows may have changed while waiting for it.
    if (listAllWork().length === 0) return
    await store.transaction(async () => {
      for (const work of listAllWork()) work()
      return true
    })
  }

  const timer = setInterval(() => {
    // A failed tick is logged and the timer goes on, so the next one tries again.
    sendAll().catch((error: unknown) => console.error('Check-in reminders', error))
  }, SECOND)
  // The timer alone doesn't keep the process running.
  timer.unref()
}
