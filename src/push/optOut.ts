import { deviceValues } from '@/core/webStorage'

const keyOf = (ownerId: string): string => `palvano-push-opt-out:v1:${ownerId}`

/** Whoever switched pushes off on this device gets none there until they switch them on again. */
export const isPushOptedOut = (ownerId: string): boolean =>
  deviceValues.read(keyOf(ownerId)) === '1'

export function setPushOptOut(ownerId: string, isOptedOut: boolean): void {
  if (isOptedOut) deviceValues.write(keyOf(ownerId), '1')
  else deviceValues.remove(keyOf(ownerId))
}
