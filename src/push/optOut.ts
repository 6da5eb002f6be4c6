import { deviceValues } from '@/core/webStorage'

import { accountOf } from './account'

const keyOf = (person: string): string => `palvano-push-opt-out:v1:${person}`

/** Earlier versions remembered whose client the person was, too. */
const listKeys = (ownerId: string): string[] => [keyOf(accountOf(ownerId)), keyOf(ownerId)]

/** Whoever switched pushes off on this device gets none there until they switch them on again. */
export const isPushOptedOut = (ownerId: string): boolean =>
  listKeys(ownerId).some((key) => deviceValues.read(key) === '1')

export function setPushOptOut(ownerId: string, isOptedOut: boolean): void {
  for (const key of listKeys(ownerId)) deviceValues.remove(key)
  if (isOptedOut) deviceValues.write(keyOf(accountOf(ownerId)), '1')
}
