/*
 * Rebuilds notifications from the records of clients, check-ins, programs, food and training, as
 * if they had been sent at the time. seedNotifications covers the last 45 days through
 * tellWhatHappened, adds the nutrition plans, and then marks the older notifications as read. That
 * last step has to stay last, since markAsRead only changes rows that already exist. Most events
 * are dated by their record or by a fixed time of day, not by the time of the run.
 */
import { ClientStatus } from '@/domain/client'
import { NotificationType } from '@/domain/notification'

import { checkIns, latestFirst, type CheckInRow } from '../checkIns/checkIns'
import { addDays } from '../dates'
import { nutritionPlans } from '../nutrition/plans'
import { clients, trainers, type ClientRow } from '../people'
import { programs } from '../programs/programs'
import {
  tellOfCheckIn,
  tellOfEndingProgram,
  tellOfFeedback,
  tellOfMacros,
  tellOfProgram,
  tellOfRegistration,
  tellOfReminder,
} from './events'
import { tellOfFood } from './food'
import { isWithin, morningOf, tellInTheMorning, type Days } from './mornings'
import { markAsRead } from './notifications'
import { tellOfTraining } from './training'

const HISTORY_DAYS = 45
const UNREAD_DAYS = 2
const PLANNED_FOOD_DAYS = 20

/** The number of successive missed check-ins up to this one. */
function countMissed({ clientId, templateId, dueDate }: CheckInRow): number {
  // Later check-ins and those of other templates don't count. With the latest first, the index of
  // the first submitted one is the number of misses before it: missed, missed, submitted gives 2.
  // A check-in that was itself submitted late gives 0.
  const earlier = latestFirst(clientId).filter(
    (checkIn) => checkIn.templateId === templateId && checkIn.dueDate <= dueDate,
  )
  const lastSent = earlier.findIndex(({ submittedOnUtc }) => submittedOnUtc)
  return lastSent === -1 ? earlier.length : lastSent
}

function tellOfCheckIns(client: ClientRow, days: Days): void {
  // A check-in becomes overdue on the day after its due date, so one due the day before the period
  // can still cause a notification on its first morning.
  const dueSince = addDays(days.from, -1)
  const own = checkIns.filter(
    ({ clientId, dueDate }) => clientId === client.id && dueDate >= dueSince,
  )
  for (const checkIn of own) {
    const { id, submittedOnUtc, submittedLate, dueDate, feedback } = checkIn
    if (submittedOnUtc) tellOfCheckIn(client, 'client', checkIn, submittedOnUtc)
    if (feedback) tellOfFeedback(client, checkIn, feedback.text, feedback.givenOnUtc)
    if (submittedLate && isWithin(dueDate, days)) {
      tellOfReminder(client, checkIn, `${dueDate}T16:00:00.000Z`)
    }
    const overdueOn = addDays(dueDate, 1)
    // Sent before 06:00 UTC on the day after the due date, the check-in causes no overdue
    // notification. Due on the 10th, one sent on the 11th at 05:30 is skipped, while one sent at
    // 07:00 is still reported.
    if (submittedOnUtc && submittedOnUtc < morningOf(overdueOn)) continue
    const missed = countMissed(checkIn)
    const { OverdueCheckIn, MultipleCheckInsMissed } = NotificationType
    const news = { entityId: id, date: overdueOn }
    // From the second miss in a row the trainer gets one notification with the number, in place of
    // the plain overdue one.
    if (missed > 1) {
      const about = `${missed} подряд`
      tellInTheMorning(client, days, { ...news, type: MultipleCheckInsMissed, about })
    } else tellInTheMorning(client, days, { ...news, type: OverdueCheckIn })
  }
}

function tellOfPrograms(client: ClientRow, days: Days): void {
  const own = programs.filter(
    ({ clientId, status }) => clientId === client.id && status !== 'Draft',
  )
  for (const program of own) {
    const { id: entityId, name, duration } = program
    if (isWithin(duration.startDate, days)) {
      tellOfProgram(client, program, morningOf(duration.startDate))
    }
    const { ProgramExpirationWarning, ProgramExpired } = NotificationType
    // For a program ending on the 20th, the warning is dated the 13th and the end the 21st,
    // because the end date is still part of the program.
    const endings = [
      { type: ProgramExpirationWarning, date: addDays(duration.endDate, -7) },
      { type: ProgramExpired, date: addDays(duration.endDate, 1) },
    ] as const
    for (const { type, date } of endings) {
      // A completed program isn't reported as expired, but its earlier warning remains.
      if (type === ProgramExpired && program.status === 'Completed') continue
      tellInTheMorning(client, days, { type, date, entityId, about: `«${name}»` })
      // tellInTheMorning checks the period itself, whereas this call gets a ready time, so the
      // check is made here.
      if (isWithin(date, days)) tellOfEndingProgram(client, program, type, morningOf(date))
    }
  }
}

/** Creates the notifications of past days from their records. */
export function tellWhatHappened(days: Days): void {
  for (const client of clients.filter(({ statusId }) => statusId !== ClientStatus.Archived)) {
    for (const tell of [tellOfTraining, tellOfCheckIns, tellOfPrograms, tellOfFood])
      tell(client, days)
    const { accountId, createdOnUtc } = client
    // A full timestamp sorts after the bare date it begins with, so a registration on the first
    // day of the period counts.
    if (accountId && createdOnUtc >= days.from) tellOfRegistration(client, createdOnUtc)
  }
}

/** Notifications of the last weeks. The latest ones are unread. */
export function seedNotifications(today: string): void {
  tellWhatHappened({ from: addDays(today, -HISTORY_DAYS), today })
  for (const { id, calories } of nutritionPlans.all()) {
    // A plan's id is used as the client's id, and a plan without a matching client is skipped.
    const client = clients.get(id)
    if (client) tellOfMacros(client, calories, morningOf(addDays(today, -PLANNED_FOOD_DAYS)))
  }
  // If today is the 20th, trainers keep what is dated from 06:00 UTC on the 18th as unread, and
  // clients from 06:00 on the 12th.
  for (const { id } of trainers.all()) markAsRead(id, morningOf(addDays(today, -UNREAD_DAYS)))
  for (const { id } of clients.all()) markAsRead(id, morningOf(addDays(today, -8)))
}
