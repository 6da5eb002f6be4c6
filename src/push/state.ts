import { isIOS, isNative, isStandalone } from '@/core/platform'

import { getPushPermission } from './permission'
import { findPushRegistration } from './registration'
import { isPushOffered } from './service'

export type PushState = 'unsupported' | 'denied' | 'subscribed' | 'idle'

/** iOS permits notifications only to web applications on the home screen. */
const canNotify = (): boolean =>
  isNative() ||
  ((!isIOS() || isStandalone()) && 'Notification' in window && 'serviceWorker' in navigator)

/** Native shells always can receive pushes; browsers only if the server has them configured. */
const hasSender = (): boolean => isNative() || isPushOffered()

/** Whether pushes would arrive without asking for a permission. */
export const canReceivePushes = (): boolean =>
  canNotify() && hasSender() && getPushPermission() === 'granted'

/** The state of pushes for this person on this device. */
export function getPushState(ownerId: string | null): PushState {
  if (!canNotify()) return 'unsupported'
  const permission = getPushPermission()
  if (permission === 'denied') return 'denied'
  const device = findPushRegistration(ownerId)
  if (device?.registrationId && permission !== 'prompt') return 'subscribed'
  return device || hasSender() ? 'idle' : 'unsupported'
}
