import { formatDateInTimeZone, parseLocalDate, type LocalDate } from './dates'

/** Creating a first `Intl` format is slow in browsers, so it isn't done while the page starts. */
function onFirstUse<Format>(create: () => Format): () => Format {
  let format: Format | undefined
  return () => (format ??= create())
}

const numbers = onFirstUse(() => new Intl.NumberFormat('ru'))
const tenths = onFirstUse(
  () => new Intl.NumberFormat('ru', { minimumFractionDigits: 1, maximumFractionDigits: 1 }),
)

/**
 * Formats a calendar day, or a moment in the device's current time zone. An `Intl` format keeps the zone of
 * its creation even when people travel, so it is given the local time as if that were UTC.
 */
export function createDateFormat(
  options: Intl.DateTimeFormatOptions,
): (value: LocalDate | Date) => string {
  const format = onFirstUse(() => new Intl.DateTimeFormat('ru', { ...options, timeZone: 'UTC' }))
  return (value) => {
    const date = parseLocalDate(value)
    const day = [date.getFullYear(), date.getMonth(), date.getDate()] as const
    return format().format(Date.UTC(...day, date.getHours(), date.getMinutes()))
  }
}

const MONTHS = 'янв. февр. мар. апр. мая июн. июл. авг. сент. окт. нояб. дек.'.split(' ')

/** Formatted without `Intl`, whose first date would delay a phone's start page by 100 ms. */
function dayAndMonth(value: LocalDate | Date): string {
  const date = parseLocalDate(value)
  return `${date.getDate()} ${MONTHS[date.getMonth()]}`
}

const dayMonthAndYear = (value: LocalDate | Date): string =>
  `${dayAndMonth(value)} ${parseLocalDate(value).getFullYear()}\u00A0г.`

const dateAndTime = createDateFormat({ dateStyle: 'medium', timeStyle: 'short' })

/** "6 420", "68,4"; "—" for a value that is missing. */
export function formatNumber(value: number | null | undefined): string {
  return value === null || value === undefined ? '—' : numbers().format(value)
}

/** "9,8", "70,0": always one decimal, so that figures line up in columns. */
export const formatTenths = (value: number): string => tenths().format(value)

/**
 * The form of a noun after a number; fractions take the second form: "2,5 часа". Without `Intl`, whose first
 * rules would delay a phone's start page by 30 ms.
 */
export function pickPluralForm(count: number, one: string, few: string, many: string): string {
  const size = Math.abs(count)
  if (!Number.isInteger(size)) return few
  const units = size % 10
  const isTeen = Math.floor(size / 10) % 10 === 1
  if (isTeen || units === 0 || units > 4) return many
  return units === 1 ? one : few
}

/** "1 тренировка", "3 тренировки", "5 тренировок". */
export function formatPluralCount(count: number, one: string, few: string, many: string): string {
  return `${String(count).replace('.', ',')} ${pickPluralForm(count, one, few, many)}`
}

export const countDays = (days: number): string => formatPluralCount(days, 'день', 'дня', 'дней')

/** "5 янв.", and "5 янв. 2025 г." outside of the current year; empty for an unreadable date. */
export function formatShortDate(value: LocalDate | Date): string {
  const date = parseLocalDate(value)
  if (Number.isNaN(date.getTime())) return ''
  const isThisYear = date.getFullYear() === new Date().getFullYear()
  return (isThisYear ? dayAndMonth : dayMonthAndYear)(date)
}

/**
 * `formatShortDate` for a moment in the person's time zone, so that trainer and client read the same date.
 */
export const formatDateThere = (moment: string, timeZone: string | null | undefined): string =>
  formatShortDate(formatDateInTimeZone(new Date(moment), timeZone))

/** "5 янв.", without the year. */
export const formatDayAndMonth = (value: LocalDate): string => dayAndMonth(value)

/** "5 янв. 2027 г.", also within the current year. */
export const formatDateWithYear = (value: LocalDate): string => dayMonthAndYear(value)

/** "5 янв. 2027 г., 14:30". */
export const formatDateTime = (time: Date | string | number): string => dateAndTime(new Date(time))

/** "5 янв": short enough for a chart's axis. */
export const formatChartDate = (value: LocalDate): string =>
  formatDayAndMonth(value).replace('.', '')

/** "45с", "1м", "1:30". */
export function formatShortDuration(seconds?: number | null): string {
  if (!seconds) return ''
  if (seconds < 60) return `${seconds}с`
  const rest = seconds % 60
  const minutes = Math.floor(seconds / 60)
  return rest ? `${minutes}:${String(rest).padStart(2, '0')}` : `${minutes}м`
}

/** "0:05", "12:30": the time of a clock that runs. */
export function formatClock(seconds: number): string {
  const whole = Math.floor(seconds)
  return `${Math.floor(whole / 60)}:${String(whole % 60).padStart(2, '0')}`
}

export function formatFileSize(bytes: number): string {
  if (bytes < 1024) return `${bytes} Б`
  const kibibytes = bytes / 1024
  return kibibytes < 1024 ? `${kibibytes.toFixed(1)} КБ` : `${(kibibytes / 1024).toFixed(1)} МБ`
}
