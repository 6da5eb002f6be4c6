import { ref } from 'vue'

import { parseRecord } from '@/core/isRecord'
import { isIOS, isNative } from '@/core/platform'
import { deviceValues } from '@/core/webStorage'

import { REGISTRATION_KEY } from './presence'

export type PushPlatform = 'web' | 'android' | 'ios'

export function getPushPlatform(): PushPlatform {
  if (!isNative()) return 'web'
  return isIOS() ? 'ios' : 'android'
}

/** The device's registration on the service; it belongs to one person at a time. */
export interface PushRegistrationRecord {
  version: 4
  ownerId: string
  platform: PushPlatform
  /** The push token. */
  token: string
  /** Null after the registration was deleted on the service. */
  registrationId: string | null
  /** The person's highest rest timer revision known to the service. */
  restTimerRevision: number
}

/** Makes the stored registration reactive, also to changes by other tabs. */
const changes = ref(0)
window.addEventListener('storage', ({ key }) => {
  if (key === REGISTRATION_KEY || key === null) changes.value += 1
})

const isRevision = (value: unknown): value is number =>
  Number.isSafeInteger(value) && Number(value) >= 0

/** The device's registration, even if it belongs to another person. */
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

/** Marks the registration as deleted on the service; pushes stay off until they are switched on here. */
export function clearStoredPushRegistrationId(ownerId: string): void {
  const record = findPushRegistration(ownerId)
  if (record) keepPushRegistration({ ...record, registrationId: null })
}
