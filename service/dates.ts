import { getDayOfWeek, parseDate } from '@internationalized/date'

/** Dates are calendar days as "YYYY-MM-DD", which also sort as texts. */
export function addDays(date: string, days: number): string {
  return parseDate(date).add({ days }).toString()
}

export function addMonths(date: string, months: number): string {
  return parseDate(date).add({ months }).toString()
}

export function daysBetween(from: string, to: string): number {
  return parseDate(to).compare(parseDate(from))
}

/** 0, Sunday, to 6. */
export function weekdayOf(date: string): number {
  return getDayOfWeek(parseDate(date), 'en-US')
}
