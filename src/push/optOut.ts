import { deviceValues } from '@/core/webStorage'

import { accountOf } from './account'

const keyOf = (person: string): string => `palvano-push-opt-out:v1:${person}`

/** Includes the key of earlier versions, which contained the trainer's part of the owner id. */
const listKeys = (ownerId: string): string[] => [keyOf(accountOf(ownerId)), keyOf(ownerId)]

/** Whether the person has switched pushes off on this device. */
export const isPushOptedOut = (ownerId: string): boolean =>
  listKeys(ownerId).some((key) => deviceValues.read(key) === '1')

export function setPushOptOut(ownerId: string, isOptedOut: boolean): void {
  for (const key of listKeys(ownerId)) deviceValues.remove(key)
  if (isOptedOut) deviceValues.write(keyOf(accountOf(ownerId)), '1')
}
