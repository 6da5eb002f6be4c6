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

/** The caller's time zone from the request's header. */
export function callerTimeZone(context: ApiContext): string {
  const named = context.req.header('X-Palvano-Time-Zone')
  return named && isTimeZone(named) ? named : ownTimeZone
}

/** The client's time zone, or the default one. */
export const timeZoneOf = ({ timeZoneId }: Pick<ClientRow, 'timeZoneId'>): string =>
  timeZoneId && isTimeZone(timeZoneId) ? timeZoneId : ownTimeZone

export const dateIn = (timeZone: string, instant: Date): string =>
  toCalendarDate(fromDate(instant, timeZone)).toString()

/** Today's date in the caller's time zone, as "YYYY-MM-DD". */
export function callerToday(context: ApiContext, now = new Date()): string {
  return dateIn(callerTimeZone(context), now)
}

/** Today's date in the client's time zone, for a trainer's requests. */
export function clientToday(
  context: ApiContext,
  client: Pick<ClientRow, 'timeZoneId'>,
  now = new Date(),
): string {
  return client.timeZoneId ? dateIn(timeZoneOf(client), now) : callerToday(context, now)
}

/** The file's address, on the host to which the request was sent. */
export function fileUrl(context: ApiContext, key: string): string
export function fileUrl(context: ApiContext, key: string | null): string | null
export function fileUrl(context: ApiContext, key: string | null): string | null {
  if (key === null) return null
  const path = key.split('/').map(encodeURIComponent).join('/')
  return new URL(`/_storage/${path}`, context.req.url).href
}

export const isFileAddress = (text: string): boolean =>
  /^https?:\/\/[^/]+\/_storage\/[^?]+\.\w+(\?|$)/.test(text)
