import { isIOS, isNative, isStandalone } from '@/core/platform'

import { getPushPermission } from './permission'
import { findPushRegistration } from './registration'
import { isPushOffered } from './service'

export type PushState = 'unsupported' | 'denied' | 'subscribed' | 'idle'

/** On an iPhone or iPad only what stands on the home screen may notify. */
const canNotify = (): boolean =>
  isNative() ||
  ((!isIOS() || isStandalone()) && 'Notification' in window && 'serviceWorker' in navigator)

/** Shells bring their own way; browsers are told of one. */
const hasSender = (): boolean => isNative() || isPushOffered()

/** Without asking anybody anything. */
export const canReceivePushes = (): boolean =>
  canNotify() && hasSender() && getPushPermission() === 'granted'

/** Whether pushes reach this person on this device. */
export function getPushState(ownerId: string | null): PushState {
  if (!canNotify()) return 'unsupported'
  const permission = getPushPermission()
  if (permission === 'denied') return 'denied'
  const device = findPushRegistration(ownerId)
  if (device?.registrationId && permission !== 'prompt') return 'subscribed'
  return device || hasSender() ? 'idle' : 'unsupported'
}
