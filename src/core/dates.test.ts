/*
 * Checks calendar days as text across month ends, time zones and a running clock.
 */
import { afterEach, expect, test, vi } from 'vitest'
import { effectScope } from 'vue'

import { addDaysToDate, formatDateInTimeZone, parseLocalDate, useToday } from './dates'

afterEach(() => void vi.useRealTimers())

test('a bare date is local midnight, not the day before', () => {
  expect(parseLocalDate('2024-03-10')).toEqual(new Date(2024, 2, 10))
})

test.each([
  ['2024-02-28', 1, '2024-02-29'],
  ['2024-02-28', 2, '2024-03-01'],
  ['2024-01-01', -1, '2023-12-31'],
])('%s moved by %i days is %s', (from, days, to) => {
  expect(addDaysToDate(from, days)).toBe(to)
})

// At this instant it is 11:30 on 2 June in Auckland and 16:30 on 1 June in Los Angeles. The
// unknown zone falls back to the device's, so the expected date needs a test machine at least half
// an hour ahead of UTC.
test.each([
  ['Pacific/Auckland', '2024-06-02'],
  ['America/Los_Angeles', '2024-06-01'],
  ['Moon/Crater', '2024-06-02'],
])('one instant in %s is %s', (zone, date) => {
  expect(formatDateInTimeZone(new Date('2024-06-01T23:30:00Z'), zone)).toBe(date)
})

test('today changes with midnight of its zone, and at once on coming back', async () => {
  // It is 23:58:30 in Moscow, so midnight is 90,000 ms away: one tick after 30 seconds, the next
  // after a full minute.
  vi.useFakeTimers({ now: new Date('2024-06-01T20:58:30Z') })
  const scope = effectScope()
  const day = scope.run(() => useToday('Europe/Moscow'))
  await vi.advanceTimersByTimeAsync(89_999)
  expect(day?.queryScope.value).toBe('Europe/Moscow:2024-06-01')
  await vi.advanceTimersByTimeAsync(1)
  expect(day?.today.value).toBe('2024-06-02')
  // a phone that slept: its timers slept too
  vi.setSystemTime('2024-06-03T05:00:00Z')
  document.dispatchEvent(new Event('visibilitychange'))
  expect(day?.today.value).toBe('2024-06-03')
  scope.stop()
})
