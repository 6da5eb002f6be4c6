/*
 * Checks both directions between wall time and instants: reading the current time in a zone, and
 * converting a local time to UTC.
 */
import { beforeEach, expect, test, vi } from 'vitest'

import { travelTo } from '@/testing/travel'

import { readWallClock, toInstant } from './wallTime'

beforeEach(() => {
  vi.useFakeTimers({ now: new Date('2026-04-16T13:58:30Z'), toFake: ['Date'] })
  return () => vi.useRealTimers()
})

test.each([
  ['Asia/Vladivostok', '2026-04-16T23:30', '2026-04-16T13:30:00.000Z'],
  ['America/St_Johns', '2026-04-16T00:15', '2026-04-16T02:45:00.000Z'],
  // Summer time begins at 2:00, so 2:30 doesn't exist.
  ['Europe/Berlin', '2026-03-29T02:30', '2026-03-29T01:30:00.000Z'],
])('in %s it is %s at %s', (timeZone, time, instant) => {
  // St. John's is 2:30 behind UTC in summer, so 00:15 becomes 02:45Z. Berlin's missing 2:30 is
  // taken with the winter offset of one hour, which is 3:30 by summer time.
  expect(toInstant(time, timeZone)).toBe(instant)
})

test('a client stays by their own clock when the trainer leaves their zone', async () => {
  await travelTo('Asia/Vladivostok')
  expect(readWallClock('Europe/Moscow')).toBe('2026-04-16T16:58')
  expect(toInstant('2026-04-16T16:58', 'Europe/Moscow')).toBe('2026-04-16T13:58:00.000Z')
})
