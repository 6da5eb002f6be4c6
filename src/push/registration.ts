import { ref } from 'vue'

import { parseRecord } from '@/core/isRecord'
import { isIOS, isNative } from '@/core/platform'
import { deviceValues } from '@/core/webStorage'

export type PushPlatform = 'web' | 'android' | 'ios'

export function getPushPlatform(): PushPlatform {
  if (!isNative()) return 'web'
  return isIOS() ? 'ios' : 'android'
}

/** What the service knows this device by, for one person at a time. */
export interface PushRegistrationRecord {
  version: 4
  ownerId: string
  platform: PushPlatform
  /** Where the device is reached. */
  token: string
  /** Null when the service no longer has it. */
  registrationId: string | null
  /** The highest one that the service has seen from this person. */
  restTimerRevision: number
}

/** Names the lock too, under which tabs change it. */
export const REGISTRATION_KEY = 'palvano-push-registration-authz-v2'

/** Lets computed values follow the storage, which other tabs change too. */
const changes = ref(0)
window.addEventListener('storage', ({ key }) => {
  if (key === REGISTRATION_KEY || key === null) changes.value += 1
})

const isRevision = (value: unknown): value is number =>
  Number.isSafeInteger(value) && Number(value) >= 0

/** Whoever's device it is. */
export function readPushRegistration(): PushRegistrationRecord | null {
  void changes.value
  const record = parseRecord(deviceValues.read(REGISTRATION_KEY))
  if (record?.version !== 4) return null
  const { ownerId, token, registrationId, restTimerRevision } = record
  if (typeof ownerId !== 'string' || typeof token !== 'string') return null
  return {
    version: 4,
    ownerId,
    platform: getPushPlatform(),
    token,
    registrationId: typeof registrationId === 'string' ? registrationId : null,
    restTimerRevision: isRevision(restTimerRevision) ? restTimerRevision : 0,
  }
}

export function findPushRegistration(ownerId: string | null): PushRegistrationRecord | null {
  const record = readPushRegistration()
  return record?.ownerId === ownerId ? record : null
}

export function keepPushRegistration(record: PushRegistrationRecord): void {
  deviceValues.write(REGISTRATION_KEY, JSON.stringify(record))
  changes.value += 1
}

export function dropPushRegistration(): void {
  deviceValues.remove(REGISTRATION_KEY)
  changes.value += 1
}

export const getStoredPushRegistrationId = (ownerId: string | null): string | null =>
  findPushRegistration(ownerId)?.registrationId ?? null

export const getStoredRestTimerRevision = (ownerId: string | null): number =>
  findPushRegistration(ownerId)?.restTimerRevision ?? 0

/** The service no longer lists the device: it is off until it is switched on there. */
export function clearStoredPushRegistrationId(ownerId: string): void {
  const record = findPushRegistration(ownerId)
  if (record) keepPushRegistration({ ...record, registrationId: null })
}
