import { isIOS, isNative, isStandalone } from '@/core/platform'

import { findPushRegistration } from './registration'
import { isPushOffered } from './service'

export type PushState = 'unsupported' | 'denied' | 'subscribed' | 'idle'

/** On an iPhone or iPad only what stands on the home screen may notify. */
const canNotify = (): boolean =>
  !isNative() &&
  (!isIOS() || isStandalone()) &&
  'Notification' in window &&
  'serviceWorker' in navigator

/** Without asking anybody anything. */
export const canReceivePushes = (): boolean =>
  canNotify() && isPushOffered() && Notification.permission === 'granted'

/** Whether pushes reach this person on this device. */
export function getPushState(ownerId: string | null): PushState {
  if (!canNotify()) return 'unsupported'
  if (Notification.permission === 'denied') return 'denied'
  const device = findPushRegistration(ownerId)
  if (device?.registrationId && Notification.permission === 'granted') return 'subscribed'
  return device || isPushOffered() ? 'idle' : 'unsupported'
}
