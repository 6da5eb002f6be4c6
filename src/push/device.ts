import { ApiError } from '@/core/errors'
import { getIdentitySignal } from '@/core/identityChange'
import { isNative } from '@/core/platform'
import { runWhenFree } from '@/core/tabLock'
import { runInStep } from '@/core/tabsInStep'
import { deviceValues } from '@/core/webStorage'

import { pushApi } from './api'
import { isFarewellUnsent, keepFarewell, listFarewells, removeFarewell } from './farewells'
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

/** Runs `work` in one tab at a time, since all tabs share the device's registration. */
const inTurnOfTabs = <Result>(work: () => Promise<Result>): Promise<Result> =>
  runWhenFree(REGISTRATION_KEY, () =>
    runInStep(REGISTRATION_KEY, () => deviceValues.read(REGISTRATION_KEY) ?? '', work),
  )

/** Treats registrations that are already gone (403, 404) as deleted. */
export async function deleteRegistration(id: string): Promise<void> {
  try {
    await pushApi.deleteById(id)
  } catch (error) {
    if (!(error instanceof ApiError && (error.status === 403 || error.status === 404))) throw error
  }
}

/** Aborted when pushes are switched off or the person signs out, to cancel running registrations. */
let wish = new AbortController()

function dropWish(): void {
  wish.abort(new Error('Pushes are no longer wanted'))
  wish = new AbortController()
}

/**
 * Drops the push token, so that the device shows no further pushes even if the service still sends them.
 */
function silenceDevice(): Promise<void> {
  if (isNative()) return dropShellToken()
  dropPushToken()
  return stopPushWorker()
}

async function findBrowserToken(): Promise<string> {
  const worker = await inStep('swRegister', startPushWorker)
  return inStep('getToken', () => getPushToken(worker))
}

/** Gets the device's push token. A registration of another person is removed first. */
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

/** Switches pushes on for this person. The notification permission must have been granted. */
export function switchDeviceOn(ownerId: string): Promise<void> {
  const signals = [getIdentitySignal(), wish.signal]
  return inTurnOfTabs(async () => {
    const token = await findToken(ownerId, signals)
    await register(ownerId, token)
    setPushOptOut(ownerId, false)
  })
}

/** Switches pushes off. Rejects and changes nothing if the service can't be reached. */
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

/** Switches pushes off after the owner removed this device from the list on another device. */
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
 * Registers the device and updates its token on the service. Does nothing if the owner has switched pushes
 * off, here or from another device.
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

/** Removes the local registration and remembers it, to be deleted on the service when that is reachable. */
function release(ownerId: string): boolean {
  const device = findPushRegistration(ownerId)
  if (!device) return false
  if (device.registrationId) keepFarewell(device.registrationId, { ownerId, isSent: false })
  dropPushRegistration()
  return true
}

/** On sign-out, stops this person's pushes on the device, also without a connection. */
export async function leaveDevice(ownerId: string): Promise<void> {
  dropWish()
  const silencing = release(ownerId) ? silenceDevice() : undefined // don't wait for other tabs' lock
  await runWhenFree(REGISTRATION_KEY, async () => {
    await silencing
    release(ownerId) // a registration finished meanwhile by another tab
    if (!readPushRegistration()) await silenceDevice()
  })
}

/** Drops a token left by a sign-out without a connection, with which pushes could still arrive. */
export const silenceLeftDevice = (): Promise<void> =>
  inTurnOfTabs(async () => {
    if (!readPushRegistration()) await silenceDevice()
  })

/**
 * Deletes registrations on the service that were removed here. One that is gone before this device asked to
 * delete it was removed elsewhere: then pushes stay off, unless they have been switched on again since.
 */
export async function sayFarewells(ownerId: string): Promise<void> {
  const farewells = listFarewells(ownerId)
  if (farewells.length === 0) return
  const devices = await pushApi.getMine(getIdentitySignal())
  for (const registrationId of farewells) {
    if (devices.some(({ id }) => id === registrationId)) {
      keepFarewell(registrationId, { ownerId, isSent: true })
      await deleteRegistration(registrationId)
    } else if (isFarewellUnsent(registrationId) && !findPushRegistration(ownerId)) {
      setPushOptOut(ownerId, true)
    }
    removeFarewell(registrationId)
  }
}
