import { fromDate, getLocalTimeZone, toCalendarDate } from '@internationalized/date'

import type { ClientRow } from '../people'
import type { ApiContext } from './http'

const ownTimeZone = getLocalTimeZone()

function dateIn(timeZone: string | undefined, instant: Date): string {
  try {
    return toCalendarDate(fromDate(instant, timeZone ?? ownTimeZone)).toString()
  } catch {
    return toCalendarDate(fromDate(instant, ownTimeZone)).toString()
  }
}

/** The caller's own date, as "YYYY-MM-DD": what is today for a client far away is theirs to say. */
export function callerToday(context: ApiContext, now = new Date()): string {
  return dateIn(context.req.header('X-Palvano-Time-Zone'), now)
}

/** The client's own date, for what a trainer sees and records of them. */
export function clientToday(
  context: ApiContext,
  client: Pick<ClientRow, 'timeZoneId'>,
  now = new Date(),
): string {
  return client.timeZoneId ? dateIn(client.timeZoneId, now) : callerToday(context, now)
}

/** The address at which a stored file is read, on the address this request came to. */
export function fileUrl(context: ApiContext, key: string): string
export function fileUrl(context: ApiContext, key: string | null): string | null
export function fileUrl(context: ApiContext, key: string | null): string | null {
  if (key === null) return null
  const path = key.split('/').map(encodeURIComponent).join('/')
  return new URL(`/_storage/${path}`, context.req.url).href
}
