/*
 * Checks the numbers in the sent report and that an outage keeps it from being sent, with `fetch`
 * replaced by a mock that fails.
 */
import { beforeEach, expect, test, vi } from 'vitest'

import { markServerDegraded, markServerHealthy } from './connectivity'
import { reportOperationalEvent } from './operationalEvents'

const event = { eventType: 'native_launch', reason: 'none', trigger: 'bootstrap', result: 'ok' }
const fetchUrl = vi.fn<typeof fetch>()

beforeEach(() => {
  markServerHealthy()
  fetchUrl.mockRejectedValue(new TypeError('Failed to fetch'))
  vi.stubGlobal('fetch', fetchUrl)
  return () => {
    markServerHealthy()
    vi.unstubAllGlobals()
  }
})

// Ten days are cut to seven and 250 attempts to 100; missing values become the lowest allowed.
test.each([
  [{ durationMs: 10 * 86_400_000, attemptCount: 250 }, 604_800_000, 100],
  [{ durationMs: -1, attemptCount: 0 }, 0, 1],
  [{}, 0, 1],
])('%o stays within the bounds of the service', (given, durationMs, attemptCount) => {
  reportOperationalEvent({ ...event, ...given })
  const [, request] = fetchUrl.mock.lastCall ?? []
  expect(JSON.parse(String(request?.body))).toMatchObject({ ...event, durationMs, attemptCount })
})

test('nothing is sent while the service is away', () => {
  markServerDegraded()
  // The mock is shared, so calls from the earlier tests would count otherwise.
  fetchUrl.mockClear()
  reportOperationalEvent(event)
  expect(fetchUrl).not.toHaveBeenCalled()
})
