/*
 * Checks the web signal against a service played by the test: orders, refusals, status, and
 * cancellations that have to be repeated. `failure` decides how the service answers, while
 * `requests` and `bodies` record what reached it. Each test begins with a granted permission, the
 * registration `r1` and a clock that stands still at `NOW`.
 */
import { beforeEach, expect, test, vi } from 'vitest'

import { isPushOptedOut } from '@/push/optOut'
import { getStoredPushRegistrationId, keepPushRegistration } from '@/push/registration'
import { getPushToken } from '@/push/service'
import { startFakeService } from '@/testing/fakeService'

import {
  cancelRestTimerSignal,
  checkRestTimerSignalStatus,
  enableRestTimerSignal,
  retryPendingRestTimerCancellations,
  scheduleRestTimerSignal,
} from './signal'

vi.mock('@/push/worker', () => ({ startPushWorker: vi.fn<() => void>(), stopPushWorker: vi.fn() }))
vi.mock('@/push/service', () => ({
  getPushToken: vi.fn(),
  dropPushToken: vi.fn(),
  isPushOffered: () => true,
}))

const ownerId = 'authz-v2:anna'
const DEVICE = '/_push/device'
const NOW = Date.parse('2026-04-18T10:00:00.000Z')
const target = {
  ownerId,
  timerId: 't1',
  revision: 4,
  endAt: NOW + 60_000,
  returnPath: '/c/workout',
}

let bodies: unknown[]
let failure: number | null
let requests: string[]

/**
 * Null stands for a device that has a token but isn't registered with the service.
 */
const register = (registrationId: string | null): void =>
  keepPushRegistration({
    version: 4,
    ownerId,
    platform: 'web',
    token: DEVICE,
    registrationId,
    restTimerRevision: 0,
  })

const cancel = (timerId: string, revision = 1, owner = ownerId) =>
  cancelRestTimerSignal({ ownerId: owner, timerId, revision })

/**
 * Empties the list in place, because the service goes on recording into the same array.
 */
const takeRequests = (): string[] => requests.splice(0)

beforeEach(async () => {
  localStorage.clear()
  await caches.delete('palvano-rest-timer-suppression-v1')
  // Only `Date` is replaced; real timeouts go on, which `expect.poll` needs.
  vi.useFakeTimers({ toFake: ['Date'], now: NOW })
  vi.spyOn(console, 'warn').mockReturnValue()
  vi.stubGlobal('Notification', { permission: 'granted' })
  bodies = []
  failure = null
  requests = await startFakeService(async (request) => {
    if (request.url.endsWith('/me')) return []
    // Answered before `failure` is looked at, so a device can register anew while its orders are
    // still refused.
    if (request.method === 'POST') return { registrationId: 'r2', restTimerRevision: 0 }
    if (failure) return new Response('{}', { status: failure })
    if (request.method === 'PUT') bodies.push(await request.json())
    return new Response(null, { status: 204 })
  })
  register('r1')
  // Vitest runs a returned function after each test.
  return () => vi.useRealTimers()
})

// The duration is rounded up, 61.2 s to 62, and 3 s is raised to 5, while `endsOnUtc` keeps the
// exact end.
test.each([
  { left: 3000, seconds: 5, endsOnUtc: '2026-04-18T10:00:03.000Z' },
  { left: 61_200, seconds: 62, endsOnUtc: '2026-04-18T10:01:01.200Z' },
])('a signal in $left ms is ordered for $seconds s', async ({ left, seconds, endsOnUtc }) => {
  expect(await scheduleRestTimerSignal({ ...target, endAt: NOW + left })).toBe('ready')
  expect(requests).toEqual(['PUT notifications/rest-timers/t1'])
  expect(bodies).toEqual([
    {
      pushRegistrationId: 'r1',
      endsOnUtc,
      returnPath: '/c/workout',
      requestedDurationSeconds: seconds,
      revision: 4,
    },
  ])
})

// After a 404 the token decides: an unchanged one loses its registration, a renewed one gets `r2`.
// A 500 says nothing about the device, so `r1` stays.
test.each([
  { status: 403, token: DEVICE, registrationId: null },
  { status: 404, token: DEVICE, registrationId: null },
  { status: 404, token: '/_push/renewed', registrationId: 'r2' },
  { status: 500, token: DEVICE, registrationId: 'r1' },
])(
  'after a refusal with $status, a device with the token $token is registered as $registrationId',
  async ({ status, token, registrationId }) => {
    vi.mocked(getPushToken).mockResolvedValue(token)
    failure = status
    await expect(scheduleRestTimerSignal(target)).rejects.toMatchObject({ status })
    // Polled, because the order may be rejected before the registration has been dealt with.
    await expect.poll(() => getStoredPushRegistrationId(ownerId)).toBe(registrationId)
    expect(await checkRestTimerSignalStatus(ownerId)).toBe(registrationId ? 'ready' : 'idle')
    expect(isPushOptedOut(ownerId), 'it stays so after the next sign-in').toBe(!registrationId)
  },
)

// Both are needed for `ready`: a registration doesn't make up for a missing permission, nor the
// other way round.
test.each([
  { permission: 'denied', registrationId: 'r1', status: 'permission-denied' },
  { permission: 'default', registrationId: 'r1', status: 'idle' },
  { permission: 'granted', registrationId: null, status: 'idle' },
])('$permission with $registrationId: $status', async ({ permission, registrationId, status }) => {
  vi.stubGlobal('Notification', { permission })
  register(registrationId)
  expect(await checkRestTimerSignalStatus(ownerId)).toBe(status)
})

// The permission is granted and `r1` is stored, yet the browser alone settles the answer before
// `subscribe` is reached.
test('nothing is asked of a browser in which pages may not notify', async () => {
  const device = 'Mozilla/5.0 (iPhone; CPU iPhone OS 18_0 like Mac OS X)'
  vi.spyOn(navigator, 'userAgent', 'get').mockReturnValue(device)
  const subscribe = vi.fn<() => Promise<boolean>>()
  expect(await enableRestTimerSignal(ownerId, subscribe)).toBe('unsupported')
  expect(subscribe).not.toHaveBeenCalled()
})

test('what could not be cancelled is tried again in order, up to the first failure', async () => {
  failure = 500
  expect(await cancel('a')).toBe(false)
  await cancel('b')
  // Replaces revision 1 of `a` and moves behind `b`, hence the order b, a below.
  await cancel('a', 2)
  // Belongs to somebody else, so the retries for `ownerId` must leave it out.
  await cancel('c', 1, 'authz-v2:boris')
  takeRequests()

  await retryPendingRestTimerCancellations(ownerId)
  const [b, a] = ['b?revision=1', 'a?revision=2'].map(
    (timer) => `DELETE notifications/rest-timers/${timer}&pushRegistrationId=r1`,
  )
  // The refusal of `b` ends the round, so `a` isn't tried until the next one.
  expect(takeRequests()).toEqual([b])
  failure = null
  await retryPendingRestTimerCancellations(ownerId)
  expect(takeRequests()).toEqual([b, a])
  await retryPendingRestTimerCancellations(ownerId)
  expect(requests).toEqual([])
})

// Unlike a 500, a 404 removes the cancellation, so the second round has nothing to send.
test('a device that the service has forgotten does not hold up the others', async () => {
  failure = 500
  await cancel('a')
  failure = 404
  await retryPendingRestTimerCancellations(ownerId)
  takeRequests()
  await retryPendingRestTimerCancellations(ownerId)
  expect(requests).toEqual([])
})

test('a cancellation waits for a registration, but not longer than any rest lasts', async () => {
  register(null)
  await cancel('old')
  vi.setSystemTime(NOW + 40 * 60_000)
  // With `old` this makes 102 cancellations, none of which can be sent without a registration.
  for (let index = 0; index <= 100; index += 1) await cancel(`t${index}`)
  expect(requests).toEqual([])

  register('r2')
  // By now `old` has waited 61 minutes, the others 21.
  vi.setSystemTime(NOW + 61 * 60_000)
  await retryPendingRestTimerCancellations(ownerId)
  // Of t0 to t100 the oldest had to make room, so the list begins with t1.
  expect(requests).toHaveLength(100)
  expect(requests[0]).toBe('DELETE notifications/rest-timers/t1?revision=1&pushRegistrationId=r2')
})
