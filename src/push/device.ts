import { ApiError } from '@/core/errors'
import { getIdentitySignal } from '@/core/identityChange'
import { isNative } from '@/core/platform'
import { runWhenFree } from '@/core/tabLock'
import { runInStep } from '@/core/tabsInStep'
import { deviceValues } from '@/core/webStorage'

import { pushApi } from './api'
import { addFarewell, listFarewells, removeFarewell } from './farewells'
import { isPushOptedOut, setPushOptOut } from './optOut'
import {
  clearStoredPushRegistrationId,
  dropPushRegistration,
  findPushRegistration,
  getPushPlatform,
  getStoredPushRegistrationId,
  keepPushRegistration,
  readPushRegistration,
  REGISTRATION_KEY,
  type PushRegistrationRecord,
} from './registration'
import { dropPushToken, getPushToken } from './service'
import { dropShellToken, getShellToken } from './shellToken'
import { inStep } from './steps'
import { startPushWorker, stopPushWorker } from './worker'

/** One tab at a time changes whose device this is. */
const inTurnOfTabs = <Result>(work: () => Promise<Result>): Promise<Result> =>
  runWhenFree(REGISTRATION_KEY, () =>
    runInStep(REGISTRATION_KEY, () => deviceValues.read(REGISTRATION_KEY) ?? '', work),
  )

/** Nobody misses a registration that the service no longer has. */
export async function deleteRegistration(id: string): Promise<void> {
  try {
    await pushApi.deleteById(id)
  } catch (error) {
    if (!(error instanceof ApiError && (error.status === 403 || error.status === 404))) throw error
  }
}

/** Ends with the sign-out or the switch, so that no registration outlives them. */
let wish = new AbortController()

function dropWish(): void {
  wish.abort(new Error('Pushes are no longer wanted'))
  wish = new AbortController()
}

/** Whatever is still sent to it, the device shows nothing of it. */
function silenceDevice(): Promise<void> {
  if (isNative()) return dropShellToken()
  dropPushToken()
  return stopPushWorker()
}

async function findBrowserToken(): Promise<string> {
  const worker = await inStep('swRegister', startPushWorker)
  return inStep('getToken', () => getPushToken(worker))
}

/** Where the device is reached now; what it was to somebody else is over. */
async function findToken(ownerId: string, signals: AbortSignal[]): Promise<string> {
  for (const signal of signals) signal.throwIfAborted()
  const device = readPushRegistration()
  if (device && device.ownerId !== ownerId) {
    dropPushRegistration()
    await silenceDevice()
  }
  const token = isNative() ? await inStep('getToken', getShellToken) : await findBrowserToken()
  for (const signal of signals) signal.throwIfAborted()
  return token
}

async function register(ownerId: string, token: string): Promise<PushRegistrationRecord> {
  const identity = getIdentitySignal()
  const before = findPushRegistration(ownerId)?.registrationId
  const platform = getPushPlatform()
  const registration = await pushApi.register(token, platform)
  identity.throwIfAborted()
  const record = { version: 4, ownerId, platform, token, ...registration } as const
  keepPushRegistration(record)
  if (before && before !== record.registrationId) {
    await deleteRegistration(before).catch((error: unknown) =>
      console.warn('[push] stale registration delete failed:', error),
    )
  }
  return record
}

/** Switches pushes on for this person; the permission has to be there. */
export function switchDeviceOn(ownerId: string): Promise<void> {
  const signals = [getIdentitySignal(), wish.signal]
  return inTurnOfTabs(async () => {
    const token = await findToken(ownerId, signals)
    await register(ownerId, token)
    setPushOptOut(ownerId, false)
  })
}

/** Rejects, and leaves everything as it is, when the service can't be told. */
export function switchDeviceOff(ownerId: string): Promise<void> {
  dropWish()
  return inTurnOfTabs(async () => {
    const device = readPushRegistration()
    if (device && device.ownerId !== ownerId) return
    if (device?.registrationId) await deleteRegistration(device.registrationId)
    setPushOptOut(ownerId, true)
    dropPushRegistration()
    await silenceDevice()
  })
}

/** Where the owner has removed this device from the list, it stays out until they switch it on here. */
export function stayOut(ownerId: string): void {
  setPushOptOut(ownerId, true)
  clearStoredPushRegistrationId(ownerId)
}

async function wasRemovedElsewhere(ownerId: string): Promise<boolean> {
  const identity = getIdentitySignal()
  const ownId = getStoredPushRegistrationId(ownerId)
  if (!ownId || (await pushApi.getMine(identity)).some(({ id }) => id === ownId)) return false
  stayOut(ownerId)
  return true
}

/**
 * Keeps the service's address of this device true. Whoever allowed notifications here gets pushes, but
 * for those who switched them off, here or from another device.
 */
export function keepDeviceRegistered(ownerId: string): Promise<void> {
  const signals = [getIdentitySignal(), wish.signal]
  return inTurnOfTabs(async () => {
    if (isPushOptedOut(ownerId) || (await wasRemovedElsewhere(ownerId))) return
    const token = await findToken(ownerId, signals)
    if (findPushRegistration(ownerId)?.token === token) return
    const { registrationId, restTimerRevision } = await register(ownerId, token)
    const detail = { ownerId, registrationId, restTimerRevision }
    window.dispatchEvent(new CustomEvent('palvano:push-registration-changed', { detail }))
  })
}

/** The service hears of it when it can be told. */
function release(ownerId: string): boolean {
  const device = findPushRegistration(ownerId)
  if (!device) return false
  if (device.registrationId) addFarewell(ownerId, device.registrationId)
  dropPushRegistration()
  return true
}

/** Whoever leaves takes their pushes along, also without a connection. */
export async function leaveDevice(ownerId: string): Promise<void> {
  dropWish()
  const silencing = release(ownerId) ? silenceDevice() : undefined // whatever another tab waits for
  await runWhenFree(REGISTRATION_KEY, async () => {
    await silencing
    release(ownerId) // what was on its way
    if (!readPushRegistration()) await silenceDevice()
  })
}

/** Whoever left without a connection may still get pushes here. */
export const silenceLeftDevice = (): Promise<void> =>
  inTurnOfTabs(async () => {
    if (!readPushRegistration()) await silenceDevice()
  })

/** Tells the service of the devices that this person has left. */
export async function sayFarewells(ownerId: string): Promise<void> {
  for (const registrationId of listFarewells(ownerId)) {
    await deleteRegistration(registrationId)
    removeFarewell(registrationId)
  }
}
