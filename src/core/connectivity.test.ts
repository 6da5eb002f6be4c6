/*
 * Tests how the application judges its connection from three sources: the browser's network
 * events, the outcome of requests and its own probes of the service. `fetch` is replaced by
 * `probe`, and the clock is fake, so the waits between probes can be measured exactly. The state
 * belongs to the module and outlives a test, which is why it is reset around each one.
 */
import { onlineManager } from '@tanstack/vue-query'
import { afterEach, beforeEach, expect, test, vi } from 'vitest'

import {
  clearReachable,
  doubtServer,
  isConnectivityImpaired,
  isOffline,
  markReachable,
  markServerDegraded,
  markServerHealthy,
  useConnectivity,
} from './connectivity'

const probe = vi.fn<typeof fetch>()
const answer = (status: number) => () => Promise.resolve(new Response(null, { status }))

let browserOnline: boolean

function switchNetwork(online: boolean): void {
  // Set before the event, so that a listener reading `navigator.onLine` already finds the new
  // state.
  browserOnline = online
  window.dispatchEvent(new Event(online ? 'online' : 'offline'))
}

beforeEach(() => {
  vi.useFakeTimers()
  vi.stubGlobal('fetch', probe)
  // A fixed value keeps chance out of the waits; the exact times expected below rely on it.
  vi.spyOn(Math, 'random').mockReturnValue(0.5)
  browserOnline = true
  vi.spyOn(navigator, 'onLine', 'get').mockImplementation(() => browserOnline)
  markServerHealthy()
  clearReachable()
})

afterEach(() => {
  markServerHealthy()
  vi.useRealTimers()
  vi.unstubAllGlobals()
})

test('a returning network is used at once, and announced once the service has answered', async () => {
  const { status, onReconnect } = useConnectivity()
  const reconnected = vi.fn<() => void>()
  const unregister = onReconnect(reconnected)
  // Registers the same function a second time. It is still called once per return, and a single
  // `unregister` removes it.
  onReconnect(reconnected)

  switchNetwork(false)
  expect([status.value, isOffline(), onlineManager.isOnline()]).toEqual(['offline', true, false])

  // Even a refusal proves that the service is there, so 401 counts as an answer.
  probe.mockImplementation(answer(401))
  switchNetwork(true)
  expect([status.value, onlineManager.isOnline()]).toEqual(['online', true])
  expect(isConnectivityImpaired()).toBe(true)
  expect(reconnected).not.toHaveBeenCalled()

  // Passes no time, but lets the pending promises settle, and with them the probe's answer.
  await vi.advanceTimersByTimeAsync(0)
  expect(isConnectivityImpaired()).toBe(false)
  expect(reconnected).toHaveBeenCalledTimes(1)

  unregister()
  markServerDegraded()
  markServerHealthy()
  expect(reconnected).toHaveBeenCalledTimes(1)
})

test('a question that the network cut off says nothing of the service', async () => {
  const { status } = useConnectivity()
  let cutOff = (_error: Error): void => undefined
  probe.mockImplementation(() => new Promise((_, reject) => (cutOff = reject)))
  doubtServer()
  // The first probe leaves after 250 ms, so it is under way when the network goes.
  await vi.advanceTimersByTimeAsync(250)
  switchNetwork(false)
  cutOff(new TypeError('Failed to fetch'))
  await vi.advanceTimersByTimeAsync(0)
  switchNetwork(true)
  // The failure came while the network was off. Had it counted against the service, the status
  // would now be 'server-degraded'.
  expect(status.value).toBe('online')
})

test('a silent service is asked again and again, ever less often, and no more once it answers', async () => {
  probe.mockRejectedValue(new TypeError('Failed to fetch'))
  markServerDegraded()
  const waits = []
  for (const count of [1, 2, 3, 4, 5, 6]) {
    const start = Date.now()
    // Moves from timer to timer until the next probe has been sent, so the clock shows exactly how
    // long it took.
    while (probe.mock.calls.length < count) await vi.advanceTimersToNextTimerAsync()
    waits.push(Date.now() - start)
  }
  // Waits since the previous probe, not since the start. They grow up to 30 seconds and stay
  // there.
  expect(waits).toEqual([250, 1000, 3000, 10_000, 30_000, 30_000])

  // An error 500 ends the probing too. The seventh probe gets it, and the minute that follows
  // brings no eighth.
  probe.mockImplementation(answer(500))
  await vi.advanceTimersByTimeAsync(30_000)
  expect(isConnectivityImpaired()).toBe(false)
  await vi.advanceTimersByTimeAsync(60_000)
  expect(probe).toHaveBeenCalledTimes(7)
})

test('a request that fails alone holds up no other, one that fails with the service does', async () => {
  const { status } = useConnectivity()
  probe.mockImplementation(answer(401))
  doubtServer()
  // A doubt alone leaves the status at 'online' and shows only in `isConnectivityImpaired` until a
  // probe decides.
  expect([status.value, isConnectivityImpaired()]).toEqual(['online', true])
  await vi.advanceTimersByTimeAsync(250)
  expect([status.value, isConnectivityImpaired()]).toEqual(['online', false])

  // Unlike 401 and 500, a 503 speaks against the service.
  probe.mockImplementation(answer(503))
  doubtServer()
  await vi.advanceTimersByTimeAsync(1000)
  expect(status.value).toBe('server-degraded')
})

test('as long as a probe is answered and no request is, whoever waits tries ever less often', async () => {
  probe.mockImplementation(answer(401))
  const tries: number[] = []
  const start = Date.now()
  const unregister = useConnectivity().onReconnect(() => {
    tries.push(Date.now() - start)
    // Plays a request that fails again right after the connection was announced as restored.
    doubtServer()
  })
  doubtServer()
  await vi.advanceTimersByTimeAsync(50_000)
  // The sums of the growing waits: 250, then 1000, 3000, 10,000 and 30,000 more. An answered probe
  // does not set the wait back to 250 while requests keep failing.
  expect(tries).toEqual([250, 1250, 4250, 14_250, 44_250])
  unregister()
})

test('a probe that hangs does not outweigh a request that was answered', async () => {
  const { status } = useConnectivity()
  probe.mockRejectedValueOnce(new TypeError('Failed to fetch'))
  markServerDegraded()
  let fail: (error: Error) => void = () => undefined
  probe.mockImplementationOnce(() => new Promise((_, reject) => (fail = reject)))
  // 250 and 1000 ms: the first probe has failed and the second, which hangs, has just been sent.
  await vi.advanceTimersByTimeAsync(1250)
  markServerHealthy()
  // The probe fails after a request has already succeeded, so its late result must not count.
  fail(new DOMException('', 'TimeoutError'))
  await vi.advanceTimersByTimeAsync(0)
  expect(status.value).toBe('online')
})

test('a slow line is a line', async () => {
  probe.mockImplementation(async () => {
    await new Promise((resolve) => setTimeout(resolve, 9000))
    return new Response()
  })
  // Not awaited yet, because the answer comes only once the fake clock has been moved on.
  const answered = useConnectivity().retryNow()
  await vi.advanceTimersByTimeAsync(9000)
  expect(await answered).toBe(true)
})

test('the probe carries no credentials and skips every cache', async () => {
  probe.mockImplementation(answer(200))
  await useConnectivity().retryNow()
  expect(probe).toHaveBeenCalledWith(
    '/api/v1.0/auth/permissions',
    expect.objectContaining({
      cache: 'no-store',
      credentials: 'omit',
      headers: { Accept: 'application/json' },
    }),
  )
})

test('a retry by hand asks even where the browser sees no network, once for all who wait', async () => {
  const { status, retryNow } = useConnectivity()
  switchNetwork(false)
  markServerDegraded()
  await vi.advanceTimersByTimeAsync(60_000)
  // Without a network no probe is sent by itself, even in a whole minute.
  expect([status.value, probe.mock.calls.length]).toEqual(['offline', 0])

  probe.mockImplementation(answer(200))
  expect(await Promise.all([retryNow(), retryNow()])).toEqual([true, true])
  // Both callers share one probe, and its answer outweighs the browser, which still reports no
  // network.
  expect([status.value, probe.mock.calls.length]).toEqual(['online', 1])
})

test('proof of a network outweighs the browser until it reports the loss again', () => {
  const { status } = useConnectivity()
  switchNetwork(false)
  markReachable()
  expect(status.value).toBe('online')
  // The browser's state was already offline; it is the new event that ends the effect of
  // `markReachable`.
  switchNetwork(false)
  expect(status.value).toBe('offline')
})

test('a sign of life ends a long wait for the next probe', async () => {
  probe.mockImplementation(answer(200))
  markServerDegraded()
  markReachable()
  // The clock stands still, so the probe can't have waited its usual 250 ms.
  await vi.advanceTimersByTimeAsync(0)
  expect(isConnectivityImpaired()).toBe(false)
})

test('a page that comes back after the network did asks the service', async () => {
  const { status } = useConnectivity()
  switchNetwork(false)
  browserOnline = true // without the event, which a frozen page misses
  probe.mockImplementation(answer(503))
  document.dispatchEvent(new Event('visibilitychange'))
  // The network counts as soon as the page is visible; the 503 lowers the status only after the
  // probe's answer.
  expect(status.value).toBe('online')
  await vi.advanceTimersByTimeAsync(0)
  expect(status.value).toBe('server-degraded')
})
