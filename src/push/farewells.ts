import { isRecord, parseRecord } from '@/core/isRecord'
import { deviceValues } from '@/core/webStorage'

import { accountOf } from './account'

const KEY = 'palvano-push-farewells'

const readAll = (): Record<string, unknown> => parseRecord(deviceValues.read(KEY)) ?? {}

/** Ids of the person's registrations that are removed here but not known to be deleted on the service. */
export const listFarewells = (ownerId: string): string[] =>
  Object.entries(readAll()).flatMap(([id, farewell]) => {
    const owner = isRecord(farewell) ? farewell.ownerId : farewell // earlier versions kept a record
    return accountOf(owner) === accountOf(ownerId) ? [id] : []
  })

export function keepFarewell(registrationId: string, ownerId: string): void {
  deviceValues.write(KEY, JSON.stringify({ ...readAll(), [registrationId]: ownerId }))
}

export function removeFarewell(registrationId: string): void {
  const { [registrationId]: _, ...others } = readAll()
  if (Object.keys(others).length > 0) deviceValues.write(KEY, JSON.stringify(others))
  else deviceValues.remove(KEY)
}
