import { type CalendarDate, DateFormatter, parseDate } from '@internationalized/date'

/** Parses YYYY-MM-DD; undefined for days that don't exist, such as 2026-02-30. */
export function parseCalendarDate(text: string | undefined): CalendarDate | undefined {
  if (!text) return undefined
  try {
    return parseDate(text)
  } catch {
    return undefined
  }
}

export function formatCalendarDate(date: CalendarDate, locale: string): string {
  // Use UTC for both the midnight and the format, so that the day can't shift.
  return new DateFormatter(locale, { dateStyle: 'medium', timeZone: 'UTC' }).format(
    date.toDate('UTC'),
  )
}
