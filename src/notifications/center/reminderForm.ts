/*
 * Converts a stored check-in schedule to the few values that a form edits and back to the settings
 * that are sent, and words schedules for display. Both directions share one `day` field whose
 * meaning depends on the frequency, so the frequency has to be passed again when converting back.
 */
import { parseLocalDate } from '@/core/dates'
import { CheckInFrequency } from '@/domain/checkin'
import type { CheckinReminderSettings, MyCheckinSchedule } from '@/domain/checkinReminder'
import { WEEKDAY_OPTIONS } from '@/domain/schedule'

const { Weekly, Biweekly, Monthly, Daily } = CheckInFrequency

/** The last day that exists in every month. */
const LAST_DAY = 28

export const DAYS_OF_MONTH = Array.from({ length: LAST_DAY }, (_, index) => ({
  id: index + 1,
  label: String(index + 1),
}))
/** In reminders Sunday is 7, not 0. */
export const DAYS_OF_WEEK = WEEKDAY_OPTIONS.map(({ value, label }) => ({ id: value || 7, label }))

const FREQUENCY_LABELS: Readonly<Record<number, string>> = {
  [Weekly]: 'Раз в неделю',
  [Biweekly]: 'Раз в две недели',
  [Monthly]: 'Раз в месяц',
  [Daily]: 'Ежедневно',
}

/**
 * An id without a label in the table falls back to the name that came with the schedule.
 */
export const frequencyOf = ({ frequencyId, frequencyName }: MyCheckinSchedule): string =>
  FREQUENCY_LABELS[frequencyId] ?? frequencyName

export interface ReminderForm {
  /** The day of the week or of the month; ignored for daily reminders. */
  day: number
  time: string
  channel: number
}

export function toReminderForm(schedule: MyCheckinSchedule): ReminderForm {
  const { frequencyId, preferredDayOfMonth, preferredDayOfWeek, nextWindowOpensOn } = schedule
  const opensOn = parseLocalDate(nextWindowOpensOn)
  // A missing preference is filled from the date when the next window opens. getDay() gives 0 for
  // Sunday, which `|| 7` turns into 7.
  const day =
    frequencyId === Monthly
      ? (preferredDayOfMonth ?? opensOn.getDate())
      : (preferredDayOfWeek ?? (opensOn.getDay() || 7))
  // A stored day of 31 becomes 28, while weekdays up to 7 pass unchanged. A time such as 09:30:00
  // is cut to 09:30.
  return {
    day: Math.min(day, LAST_DAY),
    time: schedule.reminderTimeLocal.slice(0, 5),
    channel: schedule.reminderDeliveryModeId,
  }
}

/**
 * Only the field that matches the frequency receives the day and the other is null; for daily
 * reminders both are null.
 */
export const toReminderSettings = (
  frequencyId: number,
  { day, time, channel }: ReminderForm,
): CheckinReminderSettings => ({
  dayOfWeek: frequencyId === Weekly || frequencyId === Biweekly ? day : null,
  dayOfMonth: frequencyId === Monthly ? day : null,
  localTime: time,
  deliveryModeId: channel,
})

function describeSchedule(schedule: MyCheckinSchedule): string {
  const { day, time } = toReminderForm(schedule)
  if (schedule.frequencyId === Daily) return `ежедневно,\u00A0${time}`
  if (schedule.frequencyId === Monthly) return `${day}-го\u00A0числа,\u00A0${time}`
  return `${DAYS_OF_WEEK.find(({ id }) => id === day)?.label.toLowerCase()},\u00A0${time}`
}

/** Summarises the schedules in a few words. */
export const describeSchedules = (schedules: readonly MyCheckinSchedule[]): string =>
  schedules.map(describeSchedule).join(' · ') || 'Ещё не назначено'
