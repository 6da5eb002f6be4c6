/*
 * Checks the time proposed for a diary entry and its conversion to an instant. The system time is
 * pinned, so each expected value follows from the offset of the client's zone.
 */
import { beforeEach, expect, test, vi } from 'vitest'

import { travelTo } from '@/testing/travel'

import { useEntryTime } from './useEntryTime'
import { toInstant } from './wallTime'

beforeEach(() => {
  // Only `Date` is faked, so real timers keep running for code that is awaited.
  vi.useFakeTimers({ now: new Date('2026-04-16T13:58:30Z'), toFake: ['Date'] })
  return () => vi.useRealTimers()
})

test('a chosen time holds until midnight where the client lives, any other is now', () => {
  const clock = { timeZone: 'Asia/Vladivostok', today: '2026-04-16' }
  const time = useEntryTime(() => clock)
  // Vladivostok is ten hours ahead of UTC, and the seconds are cut off: 13:58:30Z becomes 23:58.
  expect(time.suggest()).toBe('2026-04-16T23:58')
  vi.setSystemTime(new Date('2026-04-16T13:59:10Z'))
  expect(time.suggest()).toBe('2026-04-16T23:59')

  // The choice is kept with the client's current day, the 16th, not with the day chosen, so a time
  // of yesterday holds as well.
  time.choose('2026-04-15T19:30')
  expect(time.suggest()).toBe('2026-04-15T19:30')
  time.choose('')
  expect(time.suggest()).toBe('2026-04-16T23:59')

  time.choose('2026-04-15T19:30')
  vi.setSystemTime(new Date('2026-04-16T14:01:00Z'))
  // The clock object is read again at each call. The new day ends the choice, and the system time
  // gives 00:01.
  clock.today = '2026-04-17'
  expect(time.suggest()).toBe('2026-04-17T00:01')
  // Seven days after the 17th, up to the last minute.
  expect(time.findLatest()).toBe('2026-04-24T23:59')
})

test.each([
  ['Asia/Vladivostok', '2026-04-16T23:30', '2026-04-16T13:30:00.000Z'],
  ['America/St_Johns', '2026-04-16T00:15', '2026-04-16T02:45:00.000Z'],
  // Summer time begins at 2:00, so 2:30 doesn't exist.
  ['Europe/Berlin', '2026-03-29T02:30', '2026-03-29T01:30:00.000Z'],
])('in %s it is %s at %s', (timeZone, time, instant) => {
  expect(toInstant(time, timeZone)).toBe(instant)
})

test('a client stays by their own clock when the trainer leaves their zone', async () => {
  const clock = { timeZone: 'Europe/Moscow', today: '2026-04-16' }
  await travelTo('Asia/Vladivostok')
  expect(useEntryTime(() => clock).suggest()).toBe('2026-04-16T16:58')
  expect(toInstant('2026-04-16T16:58', 'Europe/Moscow')).toBe('2026-04-16T13:58:00.000Z')
})
