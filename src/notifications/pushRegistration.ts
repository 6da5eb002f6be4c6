import { ref } from 'vue'

import { parseRecord } from '@/core/isRecord'
import { deviceValues } from '@/core/webStorage'

/** What the service knows this device by, for one person at a time. */
export interface PushRegistrationRecord {
  version: 4
  ownerId: string
  platform: 'web'
  /** The address to which the device listens for pushes. */
  token: string
  /** Null when the service no longer has it. */
  registrationId: string | null
  /** The highest one that the service has seen from this person. */
  restTimerRevision: number
}

const KEY = 'palvano-push-registration-authz-v2'

/** Lets computed values follow the storage, which other tabs change too. */
const changes = ref(0)
window.addEventListener('storage', ({ key }) => {
  if (key === KEY || key === null) changes.value += 1
})

const isRevision = (value: unknown): value is number =>
  Number.isSafeInteger(value) && Number(value) >= 0

export function findPushRegistration(ownerId: string | null): PushRegistrationRecord | null {
  void changes.value
  const record = parseRecord(deviceValues.read(KEY))
  if (record?.version !== 4 || ownerId === null || record.ownerId !== ownerId) return null
  const { token, registrationId, restTimerRevision } = record
  if (typeof token !== 'string') return null
  return {
    version: 4,
    ownerId,
    platform: 'web',
    token,
    registrationId: typeof registrationId === 'string' ? registrationId : null,
    restTimerRevision: isRevision(restTimerRevision) ? restTimerRevision : 0,
  }
}

export function keepPushRegistration(record: PushRegistrationRecord): void {
  deviceValues.write(KEY, JSON.stringify(record))
  changes.value += 1
}

export const getStoredPushRegistrationId = (ownerId: string | null): string | null =>
  findPushRegistration(ownerId)?.registrationId ?? null

export const getStoredRestTimerRevision = (ownerId: string | null): number =>
  findPushRegistration(ownerId)?.restTimerRevision ?? 0

/** The service has forgotten the device: it has to register anew. */
export function clearStoredPushRegistrationId(ownerId: string): void {
  const record = findPushRegistration(ownerId)
  if (record) keepPushRegistration({ ...record, registrationId: null })
}
