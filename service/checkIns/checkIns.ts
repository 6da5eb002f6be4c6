import { randomUUID } from 'node:crypto'

import {
  CheckInFrequency,
  type Checkin,
  type CheckinForm,
  type CheckinTemplate,
} from '@/domain/checkin'
import type { CheckinReminderSettings } from '@/domain/checkinReminder'
import { ClientStatus } from '@/domain/client'

import { addDays, addMonths } from '../dates'
import type { ClientRow } from '../people'
import { isBlocked } from '../safety/safety'
import { table } from '../store'

export interface CheckInTemplateRow extends CheckinTemplate {
  trainerId: string
  createdOnUtc: string
}

/** A template assigned to a client. */
export interface CheckInSchedule {
  id: string
  clientId: string
  templateId: string
  frequencyId: number
  /** The due date of the next check-in that isn't open yet. */
  nextDueDate: string
  /** The client's reminder settings; missing for the default ones. */
  reminder?: CheckinReminderSettings & { timeZone: string }
}

/** Addresses of photos, videos and feedback media are storage keys. */
export interface CheckInRow extends Omit<Checkin, 'isOverdue'> {
  clientId: string
  templateId: string
  /** When the trainer last sent a reminder. */
  remindedOnUtc?: string
  /** When the reminder by the client's own settings was sent. */
  announcedOnUtc?: string
  /** The client has postponed the check-in until then. */
  snoozedUntilUtc?: string
}

export const checkInTemplates = table<CheckInTemplateRow>('checkInTemplates')
export const checkInSchedules = table<CheckInSchedule>('checkInSchedules')
export const checkIns = table<CheckInRow>('checkIns')

export function dueDateAfter(date: string, frequencyId: number): string {
  if (frequencyId === CheckInFrequency.Monthly) return addMonths(date, 1)
  if (frequencyId === CheckInFrequency.Daily) return addDays(date, 1)
  return addDays(date, frequencyId === CheckInFrequency.Biweekly ? 14 : 7)
}

/** For how many days a check-in can be filled in before it is due. */
export const daysOpen = (frequencyId: number): number =>
  frequencyId === CheckInFrequency.Daily ? 0 : 2

/** The day from which a check-in can be filled in. */
export function windowOpensOn({ nextDueDate, frequencyId }: CheckInSchedule): string {
  return addDays(nextDueDate, -daysOpen(frequencyId))
}

export function schedulesOf(clientId: string): CheckInSchedule[] {
  return checkInSchedules.filter((schedule) => schedule.clientId === clientId)
}

export function latestFirst(clientId: string): CheckInRow[] {
  return checkIns
    .filter((checkIn) => checkIn.clientId === clientId)
    .sort((a, b) => b.dueDate.localeCompare(a.dueDate))
}

export function pendingCheckIns(clientId: string): CheckInRow[] {
  return checkIns
    .filter((checkIn) => checkIn.clientId === clientId && checkIn.status === 'pending')
    .sort((a, b) => (a.dueDate < b.dueDate ? -1 : 1))
}

export function formOf(template: CheckInTemplateRow): CheckinForm {
  return {
    fields: template.fields,
    measurementPointIds: template.measurementPoints.map(({ pointId }) => pointId),
  }
}

/** Opens the schedule's next check-in. A former one that is still open becomes missed. */
function openNext(schedule: CheckInSchedule): CheckInSchedule {
  for (const checkIn of pendingCheckIns(schedule.clientId)) {
    if (checkIn.templateId === schedule.templateId)
      checkIns.update(checkIn.id, { status: 'missed' })
  }
  const template = checkInTemplates.get(schedule.templateId)
  checkIns.put({
    id: randomUUID(),
    clientId: schedule.clientId,
    templateId: schedule.templateId,
    status: 'pending',
    dueDate: schedule.nextDueDate,
    submittedOnUtc: null,
    submittedLate: false,
    template: template ? formOf(template) : null,
    data: null,
    feedback: null,
  })
  // Computed from the opening day: due dates would shift after short months.
  const nextOpensOn = dueDateAfter(windowOpensOn(schedule), schedule.frequencyId)
  return checkInSchedules.update(schedule.id, {
    nextDueDate: addDays(nextOpensOn, daysOpen(schedule.frequencyId)),
  })
}

/** Paused, archived and blocked clients get no check-ins. */
export function isAway(client: ClientRow): boolean {
  const { Paused, Archived } = ClientStatus
  return client.statusId === Paused || client.statusId === Archived || isBlocked(client)
}

export function openDueCheckIns(client: ClientRow, today: string): void {
  if (isAway(client)) return
  for (let schedule of schedulesOf(client.id)) {
    while (windowOpensOn(schedule) <= today) schedule = openNext(schedule)
  }
}
