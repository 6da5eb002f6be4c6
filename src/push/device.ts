import { ApiError } from '@/core/errors'
import { getIdentitySignal } from '@/core/identityChange'
import { isNative } from '@/core/platform'
import { runWhenFree } from '@/core/tabLock'
import { runInStep } from '@/core/tabsInStep'
import { withTimeout } from '@/core/timeout'
import { deviceValues } from '@/core/webStorage'

import { pushApi } from './api'
import { keepFarewell, listFarewells, removeFarewell } from './farewells'
import { isPushOptedOut, setPushOptOut } from './optOut'
import { REGISTRATION_KEY } from './presence'
import {
  clearStoredPushRegistrationId,
  dropPushRegistration,
  findPushRegistration,
  getPushPlatform,
  keepPushRegistration,
  readPushRegistration,
  type PushRegistrationRecord,
} from './registration'
import { dropPushToken, getPushToken } from './service'
import { dropShellToken, getShellToken, TOKEN_PATIENCE } from './shellToken'
import { canReceivePushes } from './state'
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

/**
 * Ends the registered person's pushes here, and remembers what to delete on the service. The record goes
 * last: if the page is left meanwhile, the next one finds it and begins anew.
 */
async function vacate(device: PushRegistrationRecord | null): Promise<void> {
  if (device?.registrationId) keepFarewell(device.registrationId, device.ownerId)
  await silenceDevice()
  dropPushRegistration()
}

/** Ends the pushes of another person, whose session has ended without a sign-out on this device. */
async function takeOver(ownerId: string): Promise<void> {
  const device = readPushRegistration()
  if (device && device.ownerId !== ownerId) await vacate(device)
}

/** Call this when nobody is signed in. */
export const endAllPushes = (): Promise<void> => inTurnOfTabs(() => vacate(readPushRegistration()))

const awaitToken = (getToken: () => Promise<string>): Promise<string> =>
  inStep('getToken', () => withTimeout(getToken(), TOKEN_PATIENCE, 'No token came'))

async function findBrowserToken(): Promise<string> {
  const worker = await inStep('swRegister', startPushWorker)
  return awaitToken(() => getPushToken(worker))
}

async function findToken(signals: AbortSignal[]): Promise<string> {
  for (const signal of signals) signal.throwIfAborted()
  const token = await (isNative() ? awaitToken(getShellToken) : findBrowserToken())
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
  removeFarewell(record.registrationId) // the service gives the same one again for the same token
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
    await takeOver(ownerId)
    await register(ownerId, await findToken(signals))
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

/** The service no longer lists the registration. */
async function isMissing(registrationId: string | null): Promise<boolean> {
  if (!registrationId) return false
  return !(await pushApi.getMine(getIdentitySignal())).some(({ id }) => id === registrationId)
}

/**
 * Registers the device and updates its token on the service. Does nothing if the owner has switched pushes
 * off, here or from another device. A missing registration was removed by its owner only if its token is
 * still in use: the service itself removes those whose tokens have ended.
 */
export function keepDeviceRegistered(ownerId: string): Promise<void> {
  const signals = [getIdentitySignal(), wish.signal]
  return inTurnOfTabs(async () => {
    await takeOver(ownerId)
    // Without the permission, asking for a token would ask people for it.
    if (isPushOptedOut(ownerId) || !canReceivePushes()) return
    const token = await findToken(signals)
    const device = findPushRegistration(ownerId)
    if (device?.token === token) {
      if (!(await isMissing(device.registrationId))) return
      setPushOptOut(ownerId, true)
      return clearStoredPushRegistrationId(ownerId)
    }
    const { registrationId, restTimerRevision } = await register(ownerId, token)
    const detail = { ownerId, registrationId, restTimerRevision }
    window.dispatchEvent(new CustomEvent('palvano:push-registration-changed', { detail }))
  })
}

/** On sign-out, stops this person's pushes on the device, also without a connection. */
export async function leaveDevice(ownerId: string): Promise<void> {
  dropWish()
  const silencing = findPushRegistration(ownerId) && silenceDevice() // don't wait for other tabs' lock
  await runWhenFree(REGISTRATION_KEY, async () => {
    await silencing
    const device = readPushRegistration() // perhaps one that another tab has finished meanwhile
    if (!device || device.ownerId === ownerId) await vacate(device)
  })
}

/** Drops a token left by a sign-out without a connection, with which pushes could still arrive. */
export const silenceLeftDevice = (): Promise<void> =>
  inTurnOfTabs(async () => {
    if (!readPushRegistration()) await silenceDevice()
  })

/**
 * Deletes registrations on the service that were removed here. `heldId` is the one with which the person is
 * signing out: if it is missing, the owner has removed it from another device, and pushes stay off.
 */
export async function sayFarewells(ownerId: string, heldId: string | null = null): Promise<void> {
  const farewells = listFarewells(ownerId)
  if (farewells.length === 0) return
  const devices = await pushApi.getMine(getIdentitySignal())
  for (const registrationId of farewells) {
    if (devices.some(({ id }) => id === registrationId)) await deleteRegistration(registrationId)
    else if (registrationId === heldId) setPushOptOut(ownerId, true)
    removeFarewell(registrationId)
  }
}
