/*
 * Drives the pass loop with hand-made results, checking when a finished pass is followed by
 * another and what the joined requests resolve to.
 */
import { expect, test, vi } from 'vitest'

import { createPasses, type PassResult } from './createPasses'

test.each([
  ['is honoured by another pass', false, 2],
  ['does not press a server that asked for patience', true, 1],
])('a request at the end of a pass %s', async (_, isBackingOff, count) => {
  let endPass: (result: PassResult) => void = () => undefined
  const pass = vi.fn<() => Promise<PassResult>>(
    () =>
      new Promise((resolve) => {
        endPass = resolve
      }),
  )
  const passes = createPasses({ pass, onReconnect: () => undefined, intervalMs: 0 })
  const first = passes.request()
  const second = passes.request()
  expect(pass).toHaveBeenCalledTimes(1)
  endPass({ count: 1, isBackingOff })
  await vi.waitFor(() => expect(pass).toHaveBeenCalledTimes(count))
  // Ends the repeated pass, so both requests get 1 + 1 = 2. After a back-off no second pass
  // exists, and resolving the settled promise again changes nothing.
  endPass({ count: 1, isBackingOff: false })
  expect(await Promise.all([first, second])).toEqual([count, count])
})

test('a pass comes by itself when it is due', async () => {
  const pass = vi.fn<() => Promise<PassResult>>(async () => ({ count: 0, isBackingOff: false }))
  pass.mockResolvedValueOnce({ count: 0, isBackingOff: true, retryAt: Date.now() + 50 })
  const passes = createPasses({ pass, onReconnect: () => undefined, intervalMs: 0 })
  // A year is about 31.5 billion milliseconds, beyond the 2^31 - 1 a timer can hold. Without the
  // one-day cap it would fire at once and cause a third pass.
  const inAYear = Date.now() + 365 * 24 * 60 * 60_000
  pass.mockResolvedValueOnce({ count: 0, isBackingOff: true, retryAt: inAYear })
  await passes.request()
  await vi.waitFor(() => expect(pass).toHaveBeenCalledTimes(2))
  await new Promise((resolve) => setTimeout(resolve, 100))
  expect(pass).toHaveBeenCalledTimes(2)
  passes.stop()
})
