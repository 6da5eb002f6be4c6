import { getLocalTimeZone, today } from '@internationalized/date'

import type { ClientRow } from '../people'
import type { ApiContext } from './http'

const ownTimeZone = getLocalTimeZone()

function todayIn(timeZone = ownTimeZone): string {
  try {
    return today(timeZone).toString()
  } catch {
    return today(ownTimeZone).toString()
  }
}

/** The caller's own date, as "YYYY-MM-DD": what is today for a client far away is theirs to say. */
export function callerToday(context: ApiContext): string {
  return todayIn(context.req.header('X-Palvano-Time-Zone'))
}

/** The client's own date, for what a trainer sees and records of them. */
export function clientToday(context: ApiContext, client: Pick<ClientRow, 'timeZoneId'>): string {
  return client.timeZoneId ? todayIn(client.timeZoneId) : callerToday(context)
}

/** The address at which a stored file is read, on the address this request came to. */
export function fileUrl(context: ApiContext, key: string): string
export function fileUrl(context: ApiContext, key: string | null): string | null
export function fileUrl(context: ApiContext, key: string | null): string | null {
  if (key === null) return null
  const path = key.split('/').map(encodeURIComponent).join('/')
  return new URL(`/_storage/${path}`, context.req.url).href
}
