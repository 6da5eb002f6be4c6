/*
 * Checks that starting the push worker rejects when its registration never settles, by moving fake
 * time 15 s on, past the 10 s limit.
 */
import { expect, test, vi } from 'vitest'

import { startPushWorker } from './worker'

test('a worker whose script does not come holds nobody up for long', async () => {
  vi.useFakeTimers()
  vi.spyOn(navigator.serviceWorker, 'register').mockReturnValue(new Promise(() => undefined))
  const ended = vi.fn<() => void>()
  void startPushWorker().catch(ended)
  await vi.advanceTimersByTimeAsync(15_000)
  expect(ended).toHaveBeenCalledOnce()
})
