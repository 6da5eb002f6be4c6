import { getIdentitySignal } from '@/core/identityChange'

import { pushApi } from './pushApi'
import {
  findPushRegistration,
  keepPushRegistration,
  type PushRegistrationRecord,
} from './pushRegistration'

/** Tells the service where this person's device listens. */
export async function registerDevice(
  ownerId: string,
  token: string,
): Promise<PushRegistrationRecord> {
  const identity = getIdentitySignal()
  const registration = await pushApi.register(token)
  identity.throwIfAborted()
  const record = { version: 4, ownerId, platform: 'web', token, ...registration } as const
  keepPushRegistration(record)
  return record
}

/** A device that the service has forgotten registers anew, and what hangs on it is ordered again. */
export async function renewRegistration(ownerId: string): Promise<void> {
  const device = findPushRegistration(ownerId)
  if (!device || device.registrationId || Notification.permission !== 'granted') return
  const { registrationId, restTimerRevision } = await registerDevice(ownerId, device.token)
  const detail = { ownerId, registrationId, restTimerRevision }
  window.dispatchEvent(new CustomEvent('palvano:push-registration-changed', { detail }))
}
