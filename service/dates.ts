import { parseDate, parseDateTime } from '@internationalized/date'

const DAY = 86_400_000

/** Cached conversions between dates and day numbers: a dashboard needs tens of thousands. */
const numbers = new Map<string, number>()
const texts = new Map<number, string>()

function numberOf(date: string): number {
  let number = numbers.get(date)
  if (number === undefined) {
    number = Date.parse(date) / DAY
    numbers.set(date, number)
  }
  return number
}

/** Dates are calendar days as "YYYY-MM-DD", which also sort as texts. */
export function addDays(date: string, days: number): string {
  const number = numberOf(date) + days
  let text = texts.get(number)
  if (text === undefined) {
    text = new Date(number * DAY).toISOString().slice(0, 10)
    texts.set(number, text)
  }
  return text
}

export function addMonths(date: string, months: number): string {
  return parseDate(date).add({ months }).toString()
}

/** The instant of a local time, "HH:MM", in a time zone. */
export const instantOf = (date: string, time: string, timeZone: string): Date =>
  parseDateTime(`${date}T${time}`).toDate(timeZone)

export function daysBetween(from: string, to: string): number {
  return numberOf(to) - numberOf(from)
}

/** From 0 for Sunday to 6 for Saturday. */
export function weekdayOf(date: string): number {
  return (((numberOf(date) + 4) % 7) + 7) % 7 // 1 January 1970 was a Thursday
}
