/*
 * Checks that refuseFuture moves on to the next day at 10:00 UTC, when midnight strikes at UTC+14.
 */
import { expect, test, vi } from 'vitest'

import { refuseFuture } from './figures'

test.each([
  ['2026-04-02T09:59Z', '2026-04-02', '2026-04-03'],
  ['2026-04-02T10:00Z', '2026-04-03', '2026-04-04'],
])('at %s the latest day on earth is %s', (now, latest, future) => {
  vi.useFakeTimers({ now: new Date(now), toFake: ['Date'] })
  expect(() => refuseFuture(latest)).not.toThrow()
  expect(() => refuseFuture(future)).toThrow()
})
