/*
 * Follows `startWhenLoaded` through repeated failures to a late success, on a fake clock.
 */
import { afterEach, expect, test, vi } from 'vitest'

import { markServerHealthy } from '@/core/connectivity'

import { startWhenLoaded } from './startWhenLoaded'

const missing = new TypeError('Failed to fetch dynamically imported module')

afterEach(() => vi.useRealTimers())

test('a module that fails to load is tried again, and the page loaded anew only if that goes on', async () => {
  markServerHealthy()
  sessionStorage.clear()
  // Cancelling the navigation keeps the test's own page from being reloaded.
  const reload = vi.fn<(event: NavigateEvent) => void>((event) => event.preventDefault())
  window.navigation.addEventListener('navigate', reload)
  vi.useFakeTimers()
  const load = vi.fn<() => Promise<string>>().mockRejectedValue(missing)
  const start = vi.fn<(module: string) => void>()
  void startWhenLoaded(load, start)

  // The pauses are 250, 1000, 4000, 16000 and 64000 ms, so tries fall at 0, 250 and 1250 ms: three
  // within two seconds.
  await vi.advanceTimersByTimeAsync(2000)
  expect(load).toHaveBeenCalledTimes(3)
  expect(reload).not.toHaveBeenCalled()
  // Further tries come at 5250 and 21250 ms. The fourth failure asks for the reload and the fifth
  // doesn't repeat it. The sixth try, at 85250 ms, succeeds.
  await vi.advanceTimersByTimeAsync(60_000)
  expect(reload).toHaveBeenCalledTimes(1)
  expect(load).toHaveBeenCalledTimes(5)

  load.mockResolvedValue('module')
  await vi.advanceTimersByTimeAsync(60_000)
  window.navigation.removeEventListener('navigate', reload)
  expect(start.mock.calls).toEqual([['module']])
})
