import { fromDate, getLocalTimeZone, toCalendarDate } from '@internationalized/date'

import type { ClientRow } from '../people'
import type { ApiContext } from './http'

const ownTimeZone = getLocalTimeZone()

function isTimeZone(name: string): boolean {
  try {
    return Boolean(new Intl.DateTimeFormat('en', { timeZone: name }))
  } catch {
    return false
  }
}

/** Where a clock shows what the caller's does. */
export function callerTimeZone(context: ApiContext): string {
  const named = context.req.header('X-Palvano-Time-Zone')
  return named && isTimeZone(named) ? named : ownTimeZone
}

/** Where the client's clocks are, as far as anybody has said. */
export const timeZoneOf = ({ timeZoneId }: Pick<ClientRow, 'timeZoneId'>): string =>
  timeZoneId && isTimeZone(timeZoneId) ? timeZoneId : ownTimeZone

export const dateIn = (timeZone: string, instant: Date): string =>
  toCalendarDate(fromDate(instant, timeZone)).toString()

/** The caller's own date, as "YYYY-MM-DD": what is today for a client far away is theirs to say. */
export function callerToday(context: ApiContext, now = new Date()): string {
  return dateIn(callerTimeZone(context), now)
}

/** The client's own date, for what a trainer sees and records of them. */
export function clientToday(
  context: ApiContext,
  client: Pick<ClientRow, 'timeZoneId'>,
  now = new Date(),
): string {
  return client.timeZoneId ? dateIn(timeZoneOf(client), now) : callerToday(context, now)
}

/** The address at which a stored file is read, on the address this request came to. */
export function fileUrl(context: ApiContext, key: string): string
export function fileUrl(context: ApiContext, key: string | null): string | null
export function fileUrl(context: ApiContext, key: string | null): string | null {
  if (key === null) return null
  const path = key.split('/').map(encodeURIComponent).join('/')
  return new URL(`/_storage/${path}`, context.req.url).href
}
