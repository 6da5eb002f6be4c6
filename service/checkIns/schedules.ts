import { CheckInFrequency } from '@/domain/checkin'
import { ReminderDeliveryMode, type CheckinReminderSettings } from '@/domain/checkinReminder'

import { addDays, addMonths, weekdayOf } from '../dates'
import {
  checkInSchedules,
  daysOpen,
  dueDateAfter,
  schedulesOf,
  windowOpensOn,
  type CheckInSchedule,
} from './checkIns'

const USUAL: CheckinReminderSettings = {
  dayOfWeek: null,
  dayOfMonth: null,
  localTime: '09:00',
  deliveryModeId: ReminderDeliveryMode.Auto,
}

export const reminderOf = ({
  reminder,
}: Pick<CheckInSchedule, 'reminder'>): CheckinReminderSettings => reminder ?? USUAL

/** The preferred day in the week or month of the next opening. If it has passed, a week or month later. */
function nextPreferredDay(schedule: CheckInSchedule, today: string): string {
  const { dayOfWeek, dayOfMonth } = reminderOf(schedule)
  const planned = windowOpensOn(schedule)
  if (schedule.frequencyId === CheckInFrequency.Monthly && dayOfMonth) {
    const date = `${planned.slice(0, 8)}${String(dayOfMonth).padStart(2, '0')}`
    return date < today ? addMonths(date, 1) : date
  }
  if (schedule.frequencyId === CheckInFrequency.Daily || !dayOfWeek) return planned
  const date = addDays(planned, dayOfWeek - (weekdayOf(planned) || 7))
  return date < today ? addDays(date, 7) : date
}

/** Moves the next check-in to the preferred day. */
export function keepPreferredDay(id: string, today: string): void {
  const schedule = checkInSchedules.get(id)
  if (!schedule) return
  const nextDueDate = addDays(nextPreferredDay(schedule, today), daysOpen(schedule.frequencyId))
  if (nextDueDate !== schedule.nextDueDate) checkInSchedules.update(id, { nextDueDate })
}

/** After a pause, schedules continue from today without missed check-ins. */
export function resumeSchedules(clientId: string, today: string): void {
  for (const { id, frequencyId, nextDueDate } of schedulesOf(clientId)) {
    if (nextDueDate >= today) continue
    checkInSchedules.update(id, { nextDueDate: dueDateAfter(today, frequencyId) })
    keepPreferredDay(id, today)
  }
}
