import { type CalendarDate, DateFormatter, parseDate } from '@internationalized/date'

/** Reads YYYY-MM-DD; text that names no day of the calendar is no date. */
export function parseCalendarDate(text: string | undefined): CalendarDate | undefined {
  if (!text) return undefined
  try {
    return parseDate(text)
  } catch {
    return undefined
  }
}

export function formatCalendarDate(date: CalendarDate, locale: string): string {
  // Midnight and formatter share one time zone, so the day can't shift.
  return new DateFormatter(locale, { dateStyle: 'medium', timeZone: 'UTC' }).format(
    date.toDate('UTC'),
  )
}
