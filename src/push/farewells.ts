import { isRecord, parseRecord } from '@/core/isRecord'
import { deviceValues } from '@/core/webStorage'

import { accountOf } from './account'

const KEY = 'palvano-push-farewells'

/** A registration that is removed here but not known to be deleted on the service. */
interface Farewell {
  ownerId: string
  /** Whether its deletion was sent; the answer may have been lost. */
  isSent: boolean
}

const readAll = (): Record<string, unknown> => parseRecord(deviceValues.read(KEY)) ?? {}

/** Ids of the person's registrations that are removed here but not known to be deleted on the service. */
export const listFarewells = (ownerId: string): string[] =>
  Object.entries(readAll()).flatMap(([id, farewell]) => {
    const owner = isRecord(farewell) ? farewell.ownerId : farewell // earlier versions kept the owner alone
    return accountOf(owner) === accountOf(ownerId) ? [id] : []
  })

/** Whether this device, in any tab, has not yet asked the service to delete the registration. */
export function isFarewellUnsent(registrationId: string): boolean {
  const farewell = readAll()[registrationId]
  return isRecord(farewell) && !farewell.isSent
}

export function keepFarewell(registrationId: string, farewell: Farewell): void {
  deviceValues.write(KEY, JSON.stringify({ ...readAll(), [registrationId]: farewell }))
}

export function removeFarewell(registrationId: string): void {
  const { [registrationId]: _, ...others } = readAll()
  if (Object.keys(others).length > 0) deviceValues.write(KEY, JSON.stringify(others))
  else deviceValues.remove(KEY)
}
