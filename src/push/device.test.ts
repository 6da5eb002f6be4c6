/*
 * Runs the device's push registration through sign-ins, sign-outs, token changes and lost answers.
 * The worker and the token source are mocked, while the records in `localStorage` and the requests
 * to a fake service are real. Tests steer three things: the token, the ids in `listed` and the
 * function in `answer`. They then compare the writes sent and the registration that is left on the
 * device.
 */
import { beforeEach, expect, test, vi } from 'vitest'

import { endIdentity } from '@/core/identityChange'
import { startFakeService } from '@/testing/fakeService'

import {
  endAllPushes,
  keepDeviceRegistered,
  leaveDevice,
  sayFarewells,
  switchDeviceOff,
  switchDeviceOn,
} from './device'
import { readPushRegistration } from './registration'
import { getPushToken } from './service'
import { stopPushWorker } from './worker'

vi.mock('./worker', () => ({ startPushWorker: vi.fn<() => void>(), stopPushWorker: vi.fn() }))
vi.mock('./service', () => ({
  getPushToken: vi.fn(),
  dropPushToken: vi.fn(),
  isPushOffered: () => true,
}))

const [anna, boris] = ['authz-v2:anna', 'authz-v2:boris']

let requests: string[]
let answer: (request: Request) => unknown
/** Ids of the person's devices in the fake service. */
let listed: string[]
/**
 * Empties `requests` in place, because the fake service keeps adding to the same array. Each call
 * thus returns only the writes since the last one; reads are dropped.
 */
const takeWrites = (): string[] =>
  requests.splice(0).filter((request) => !request.startsWith('GET'))
const setToken = (token: string) => vi.mocked(getPushToken).mockResolvedValue(token)

beforeEach(async () => {
  localStorage.clear()
  vi.spyOn(console, 'warn').mockReturnValue()
  vi.stubGlobal('Notification', { permission: 'granted' })
  let count = 0
  listed = []
  // Registrations are numbered r1, r2 and so on within a test. A DELETE is answered with success
  // but leaves `listed` as it is, so tests that need an id gone change the list themselves.
  answer = ({ method }) => {
    if (method === 'GET') return listed.map((id) => ({ id }))
    if (method !== 'POST') return new Response(null, { status: 204 })
    listed.push(`r${++count}`)
    return { registrationId: `r${count}`, restTimerRevision: -1 }
  }
  // Calls `answer` through a closure, so that a test can replace it midway.
  requests = await startFakeService((request) => answer(request))
  setToken('phone')
})

test('a device has one registration, also when its token changes and another person comes', async () => {
  const told = vi.fn<(event: Event) => void>()
  window.addEventListener('palvano:push-registration-changed', told, { once: true })
  // The second call waits for the first, finds the same token and sees r1 in the list, so it sends
  // only a GET.
  await Promise.all([keepDeviceRegistered(anna), keepDeviceRegistered(anna)])
  expect(takeWrites()).toEqual(['POST notifications/push-tokens'])
  // The service answered with revision -1, which is read back as 0.
  expect(readPushRegistration()).toMatchObject({ registrationId: 'r1', restTimerRevision: 0 })
  expect(told).toHaveBeenCalledOnce()

  // The new token is registered as r2 first, and r1 is deleted only after that, so a failure in
  // between doesn't leave the device without a registration.
  setToken('phone, renewed')
  await keepDeviceRegistered(anna)
  expect(takeWrites()).toEqual([
    'POST notifications/push-tokens',
    'DELETE notifications/push-tokens/r1',
  ])
  // Anna's registration is vacated before Boris gets r3. Hers isn't deleted here but noted as a
  // farewell, since that request needs her session.
  await keepDeviceRegistered(boris)
  expect(stopPushWorker).toHaveBeenCalledOnce()
  expect(readPushRegistration()).toMatchObject({ ownerId: boris, registrationId: 'r3' })
})

test('off stays off, here and from elsewhere', async () => {
  await switchDeviceOn(anna)
  listed = [] // removed by another device
  takeWrites()
  // The token is unchanged but r1 is no longer listed, which counts as a removal by the owner:
  // Anna is opted out, and even the renewed token below isn't registered.
  await keepDeviceRegistered(anna)
  setToken('phone, renewed')
  await keepDeviceRegistered(anna)
  expect(takeWrites()).toEqual([])
  await leaveDevice(anna)
  await keepDeviceRegistered(anna)
  expect(takeWrites()).toEqual([])
  // Switching on explicitly is what lifts the opt-out.
  await switchDeviceOn(anna)
  expect(readPushRegistration()?.registrationId).toBe('r2')

  // The deletion comes before any local change, so its failure leaves r2 and the opt-out as they
  // were.
  answer = () => new Response('{}', { status: 500 })
  await expect(switchDeviceOff(anna)).rejects.toThrow('HTTP 500')
  expect(readPushRegistration()?.registrationId).toBe('r2')
  answer = () => new Response('{}', { status: 404 }) // the first request had succeeded, only its answer was lost
  await switchDeviceOff(anna)
  takeWrites()
  await keepDeviceRegistered(anna)
  // `accountOf` reduces both ids to 'authz-v2:anna', and the opt-out has to hold for the same
  // person under another trainer.
  await keepDeviceRegistered(`${anna}:another trainer`)
  expect(takeWrites()).toEqual([])
  expect(readPushRegistration()).toBeNull()
})

test('a registration whose token has ended was removed by the service, and comes back', async () => {
  await switchDeviceOn(anna)
  listed = []
  // This time the token has changed too, so the missing r1 is put down to its ended token and not
  // to the owner, and r2 replaces it.
  setToken('phone, renewed')
  await keepDeviceRegistered(anna)
  expect(readPushRegistration()?.registrationId).toBe('r2')

  await endAllPushes() // the session has expired
  expect(readPushRegistration()).toBeNull()
  listed = []
  // r2 is missing from the list, but no held id is passed, so this isn't taken as the owner's wish
  // and r3 may follow.
  await sayFarewells(anna)
  await keepDeviceRegistered(anna)
  expect(readPushRegistration()?.registrationId).toBe('r3')
})

test("whoever has switched pushes off doesn't get those of the former person either", async () => {
  await switchDeviceOn(boris)
  await switchDeviceOff(boris)
  await switchDeviceOn(anna)
  vi.mocked(stopPushWorker).mockClear()
  // Boris has opted out, yet taking over comes before that check. Otherwise Anna's pushes would go
  // on arriving while he is signed in.
  await keepDeviceRegistered(boris)
  expect(stopPushWorker).toHaveBeenCalledOnce()
  expect(readPushRegistration()).toBeNull()

  takeWrites()
  // Her farewell for r2 was noted during the takeover and is carried out once she is back.
  await sayFarewells(anna)
  expect(takeWrites()).toEqual(['DELETE notifications/push-tokens/r2'])
})

test.each([
  { what: 'was removed elsewhere', isRemoved: true, after: null },
  { what: 'was deleted here, but the answer got lost', isRemoved: false, after: 'r2' },
])('a registration that $what: after the next sign-in $after', async ({ isRemoved, after }) => {
  await switchDeviceOn(anna)
  if (isRemoved) listed = []
  const service = answer
  // The deletion takes effect, but its answer is an error, as if the answer had got lost.
  answer = (request) => {
    if (request.method !== 'DELETE') return service(request)
    listed = []
    return new Response('{}', { status: 500 })
  }
  await leaveDevice(anna)
  // If r1 was removed elsewhere, it is missing from the list and equals the held id, so Anna is
  // opted out. If it is still listed, the DELETE fails and the farewell stays for the next
  // sign-in.
  await sayFarewells(anna, 'r1').catch(() => undefined)

  answer = service
  // Without a held id, the leftover farewell is dropped with no opt-out, so the second case
  // registers r2. In the first case the opt-out already stands.
  await sayFarewells(anna)
  await keepDeviceRegistered(anna)
  expect(readPushRegistration()?.registrationId ?? null).toBe(after)
})

test('a phone that kept its token gets its registration back, and keeps it', async () => {
  const service = answer
  // The same token gets the same id r1 each time.
  answer = (request) =>
    request.method === 'POST' ? { registrationId: 'r1', restTimerRevision: 0 } : service(request)
  listed = ['r1']
  await switchDeviceOn(anna)
  await endAllPushes()
  // Registering r1 again must cancel its farewell; otherwise the next `sayFarewells` would delete
  // the registration now in use.
  await switchDeviceOn(anna)
  takeWrites()
  await sayFarewells(anna)
  expect(takeWrites()).toEqual([])
})

test('nobody is asked for the permission anew because the service has dropped the device', async () => {
  await switchDeviceOn(anna)
  listed = []
  vi.mocked(getPushToken).mockClear()
  // A permission that is no longer granted must stop the work before the token is requested.
  vi.stubGlobal('Notification', { permission: 'default' })
  await keepDeviceRegistered(anna)
  expect(getPushToken).not.toHaveBeenCalled() // it would ask
})

test('a registration that is on its way does not outlive the sign-out', async () => {
  let finish = (): void => undefined
  const register = answer
  answer = async (request) => {
    await new Promise<void>((resolve) => (finish = resolve))
    return register(request)
  }
  const registering = keepDeviceRegistered(anna)
  // Waits until the POST has arrived. By then the token checks are passed, so dropping the wish no
  // longer stops this registration.
  await vi.waitFor(() => expect(requests).toHaveLength(1))
  const leaving = leaveDevice(anna)
  // The registration finishes and stores r1. Only then does `leaveDevice` get its turn, and it
  // finds that record and vacates it.
  finish()
  await Promise.all([registering, leaving])
  expect(readPushRegistration()).toBeNull()
  expect(stopPushWorker).toHaveBeenCalled()

  answer = register
  takeWrites()
  await sayFarewells(anna)
  expect(takeWrites()).toEqual(['DELETE notifications/push-tokens/r1'])
  // The first call removed the farewell after deleting r1, so nothing is sent twice.
  await sayFarewells(anna)
  expect(takeWrites()).toEqual([])
})

test('whoever leaves before the service has answered leaves nothing behind', async () => {
  // The service never answers, so only the end of the identity can release the registration and,
  // with it, the turn that `leaveDevice` waits for.
  answer = () => new Promise(() => undefined)
  const registering = keepDeviceRegistered(anna)
  await vi.waitFor(() => expect(requests).toHaveLength(1))
  const leaving = leaveDevice(anna)
  endIdentity()
  await expect(registering).rejects.toThrow()
  await leaving
  expect(readPushRegistration()).toBeNull()
  // The worker is stopped although no record was stored, since a token may already have been
  // issued.
  expect(stopPushWorker).toHaveBeenCalledOnce()
})
