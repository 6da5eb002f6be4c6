/*
 * Exercises the guard reverifier with mocked callbacks and a place that tests can change:
 * overlapping requests, a change of owner during the check, a redirect and a failure.
 */
import { expect, test, vi } from 'vitest'

import { createGuardReverifier } from './guardReverifier'

const pause = (): Promise<void> => new Promise((resolve) => setTimeout(resolve, 5))

function createPlace(runGuard: () => Promise<boolean | string>) {
  const place = { routeKey: '/clients', ownerKey: 'a' }
  const calls = {
    navigate: vi.fn(() => Promise.resolve()),
    onVerified: vi.fn(),
    onResult: vi.fn(),
    onError: vi.fn(),
  }
  const reverifier = createGuardReverifier({
    // Copies `place` anew on each call, so a change made while a guard runs shows up in the next
    // snapshot.
    getSnapshot: () => ({ ...place, runGuard }),
    ...calls,
  })
  return { place, calls, reverifier }
}

test('requests in quick succession never run two guards at a time', async () => {
  let running = 0
  const guard = vi.fn(async () => {
    running += 1
    expect(running).toBe(1)
    await pause()
    running -= 1
    return true
  })
  const { reverifier, calls } = createPlace(guard)
  await Promise.all([reverifier.request(), reverifier.request(), reverifier.request()])
  // The first guard starts for request 1 and is stale once 2 and 3 have come in; the second run
  // covers all three.
  expect(guard.mock.calls.length).toBeLessThanOrEqual(2)
  expect(calls.onVerified).toHaveBeenCalledTimes(1)
  expect(calls.onResult).toHaveBeenCalledWith('verified', expect.anything())
})

test('a place that was left during the check is checked anew, and only then counts', async () => {
  // The first run starts with owner 'a' and ends with 'b', so its `false` is dropped as stale. The
  // second starts with 'b' and returns true.
  const { reverifier, place, calls } = createPlace(async () => {
    const isFirst = place.ownerKey === 'a'
    await pause()
    place.ownerKey = 'b'
    return !isFirst
  })
  await reverifier.request()
  expect(calls.onResult.mock.calls.map(([result]) => result)).toEqual(['verified'])
})

test('a redirect is followed, a failure told once', async () => {
  const guard = vi.fn<() => Promise<string>>().mockResolvedValueOnce('/c')
  const { reverifier, calls } = createPlace(guard)
  await reverifier.request()
  expect(calls.navigate).toHaveBeenCalledWith('/c')
  guard.mockRejectedValueOnce(new Error('no'))
  await reverifier.request()
  expect(calls.onError).toHaveBeenCalledTimes(1)
})
