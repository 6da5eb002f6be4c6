import { useEventListener, useIntervalFn } from '@vueuse/core'
import {
  computed,
  ref,
  shallowRef,
  toValue,
  type ComputedRef,
  type MaybeRefOrGetter,
  type Ref,
} from 'vue'

import { isSame } from './isSame'
import { getTimeZone } from './timeZone'

/** A day of the user's own calendar, as "YYYY-MM-DD". */
export type LocalDate = string

const MINUTE = 60_000
const LOCAL_DATE = /^(\d{4})-(\d{2})-(\d{2})$/
const formatters = new Map<string, Intl.DateTimeFormat>()

const twoDigits = (value: number): string => String(value).padStart(2, '0')

export function formatLocalDate(date: Date): LocalDate {
  const year = String(date.getFullYear()).padStart(4, '0')
  return `${year}-${twoDigits(date.getMonth() + 1)}-${twoDigits(date.getDate())}`
}

/** Midnight in local time; `new Date('2027-01-02')` would be midnight in UTC. */
export function parseLocalDate(value: LocalDate | Date): Date {
  if (value instanceof Date) return new Date(value)
  const [, year, month, day] = LOCAL_DATE.exec(value) ?? []
  return year ? new Date(Number(year), Number(month) - 1, Number(day)) : new Date(value)
}

export function addDaysToDate(value: LocalDate | Date, days: number): LocalDate {
  const date = parseLocalDate(value)
  date.setDate(date.getDate() + days)
  return formatLocalDate(date)
}

/** Negative when `to` comes first. */
export function daysBetween(from: LocalDate, to: LocalDate): number {
  const milliseconds = parseLocalDate(to).getTime() - parseLocalDate(from).getTime()
  return Math.round(milliseconds / 86_400_000) // a day can be an hour longer or shorter
}

/** Whole months; negative when `to` comes first. */
export function monthsBetween(from: LocalDate, to: LocalDate): number {
  if (to < from) return -monthsBetween(to, from)
  const [first, last] = [parseLocalDate(from), parseLocalDate(to)]
  const years = last.getFullYear() - first.getFullYear()
  const months = years * 12 + last.getMonth() - first.getMonth()
  return last.getDate() < first.getDate() ? months - 1 : months
}

function calendarIn(zone: string): Intl.DateTimeFormat {
  let formatter = formatters.get(zone)
  if (!formatter) {
    formatter = new Intl.DateTimeFormat('en-u-ca-gregory-nu-latn', {
      timeZone: zone,
      year: 'numeric',
      month: '2-digit',
      day: '2-digit',
    })
    formatters.set(zone, formatter)
  }
  return formatter
}

export function formatDateInTimeZone(date: Date, zone?: string | null): LocalDate {
  if (!zone || zone === getTimeZone()) return formatLocalDate(date)
  try {
    const parts = calendarIn(zone).formatToParts(date)
    const [year, month, day] = (['year', 'month', 'day'] as const).map(
      (type) => parts.find((part) => part.type === type)?.value,
    )
    return year && month && day ? `${year}-${month}-${day}` : formatLocalDate(date)
  } catch {
    return formatLocalDate(date) // unknown zone: the device's own is used
  }
}

/** The current day in one person's time zone. */
export interface CalendarDay {
  timeZone: string
  today: LocalDate
  /** The day before, until 3:00 at night: its workout or diary may still go on. Null later on. */
  evening: LocalDate | null
}

export interface Today {
  timeZone: ComputedRef<string>
  today: ComputedRef<LocalDate>
  /** Part of every query key whose answer depends on the day. */
  queryScope: ComputedRef<string>
}

const NIGHT = 180 * MINUTE

const untilNextMinute = (): number => MINUTE - (Date.now() % MINUTE)

/** Updated each minute, since days begin with a full minute in every time zone. */
function useMinute(): Readonly<Ref<Date>> {
  const now = shallowRef(new Date())
  const interval = ref(untilNextMinute())
  function update(): void {
    now.value = new Date()
    interval.value = untilNextMinute()
  }
  useIntervalFn(update, interval)
  // After sleeping, the timer may fire up to a minute late.
  useEventListener(document, 'visibilitychange', update)
  return now
}

/** Returns the day in any zone; without a zone, in the device's. */
export function useCalendarDays(): (zone?: string | null) => CalendarDay {
  const now = useMinute()
  const days = new Map<string, ComputedRef<CalendarDay>>()

  /** Returns the same object all day, so that nothing is recomputed each minute. */
  const followDay = (zone?: string | null): ComputedRef<CalendarDay> =>
    computed((former) => {
      const { value: time } = now // read also without a zone: the device's zone changes when people travel
      const timeZone = zone || getTimeZone() || 'UTC'
      const today = formatDateInTimeZone(time, timeZone)
      const dayOfNight = formatDateInTimeZone(new Date(time.getTime() - NIGHT), timeZone)
      const day = { timeZone, today, evening: dayOfNight === today ? null : dayOfNight }
      return former && isSame(former, day) ? former : day
    })

  return (zone) => {
    const day = days.get(zone ?? '') ?? followDay(zone)
    days.set(zone ?? '', day)
    return day.value
  }
}

const toQueryScope = ({ timeZone, today }: Pick<CalendarDay, 'timeZone' | 'today'>): string =>
  `${timeZone}:${today}`

/** The query scope of the current day in the device's time zone. */
export function getQueryScope(): string {
  const timeZone = getTimeZone() || 'UTC'
  return toQueryScope({ timeZone, today: formatDateInTimeZone(new Date(), timeZone) })
}

export function useToday(zone?: MaybeRefOrGetter<string | null | undefined>): Today {
  const dayIn = useCalendarDays()
  const day = computed(() => dayIn(toValue(zone)))
  const timeZone = computed(() => day.value.timeZone)
  const today = computed(() => day.value.today)
  const queryScope = computed(() => toQueryScope(day.value))
  return { timeZone, today, queryScope }
}
