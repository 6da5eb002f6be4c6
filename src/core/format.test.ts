/*
 * Checks the Russian texts for counts, dates, durations and file sizes against a clock fixed in
 * April 2026. Date tests depend on that clock for the current year, and start in Moscow's time
 * zone; some then travel to see which texts follow the device. Non-breaking spaces are replaced
 * before comparison where the expected texts have ordinary ones.
 */
import { afterEach, beforeEach, expect, test, vi } from 'vitest'

import { travelTo } from '@/testing/travel'

import {
  formatDateThere,
  formatDateTime,
  formatFileSize,
  formatPluralCount,
  formatShortDate,
  formatShortDuration,
  pickPluralForm,
} from './format'

// Only `Date` is faked, so real timers still run for tests that wait.
beforeEach(() => {
  // Early on 6 April in Moscow, still 5 April in UTC.
  vi.useFakeTimers({ now: new Date('2026-04-05T22:30:00Z'), toFake: ['Date'] })
})
afterEach(() => {
  vi.useRealTimers()
})

// 111 is a teen by its last two digits: floor(111 / 10) % 10 is 1, hence the third form.
test.each([
  [0, '0 тренировок'],
  [1, '1 тренировка'],
  [3, '3 тренировки'],
  [5, '5 тренировок'],
  [11, '11 тренировок'],
  [22, '22 тренировки'],
  [111, '111 тренировок'],
  [1.5, '1,5 тренировки'],
])('counts %d in words', (count, text) => {
  expect(formatPluralCount(count, 'тренировка', 'тренировки', 'тренировок')).toBe(text)
})

test('nouns take the forms that the browser knows for Russian', () => {
  const rules = new Intl.PluralRules('ru')
  // Runs from -120 to 1179, so negative numbers and the teens of several hundreds are included.
  const counts = Array.from({ length: 1300 }, (_, index) => index - 120)
  const wrong = [...counts, 0.5, 1.5, 21.1].filter(
    (count) =>
      pickPluralForm(count, 'one', 'other', 'many') !== rules.select(count).replace('few', 'other'),
  )
  expect(wrong).toEqual([])
})

// 21:00 UTC on 31 December is already midnight of 1 January 2026 in Moscow, so that text has no
// year, while the plain day 2025-12-31 keeps its own.
test.each([
  ['2026-01-05', '5 янв.'],
  ['2026-04-06', '6 апр.'],
  ['2026-04-05T22:30:00Z', '6 апр.'],
  ['2025-12-31T21:00:00Z', '1 янв.'],
  ['2025-12-31', '31 дек. 2025 г.'],
])('shortens the date %s', (value, text) => {
  expect(formatShortDate(value).replaceAll('\u00A0', ' ')).toBe(text)
})

test('a day stays the same for whoever travels, and a moment follows their clocks', async () => {
  const moment = '2026-04-05T22:30:00Z'
  const tell = () =>
    [formatShortDate('2026-04-06'), formatShortDate(moment), formatDateTime(moment)].map((text) =>
      text.replaceAll('\u00A0', ' '),
    )
  expect(tell()).toEqual(['6 апр.', '6 апр.', '6 апр. 2026 г., 01:30'])
  await travelTo('Asia/Vladivostok')
  expect(tell()).toEqual(['6 апр.', '6 апр.', '6 апр. 2026 г., 08:30'])
  await travelTo('America/New_York')
  expect(tell()).toEqual(['6 апр.', '5 апр.', '5 апр. 2026 г., 18:30'])
})

test('what a client did has the date of their calendar, wherever it is read', async () => {
  // The moment is 06:30 on 6 April in Makassar but 12:30 on 5 April in Honolulu.
  await travelTo('Asia/Makassar')
  expect(formatDateThere('2026-04-05T22:30:00Z', 'Pacific/Honolulu')).toBe('5 апр.')
})

test('leaves out what is no date at all', () => {
  expect(formatShortDate('скоро')).toBe('')
})

test.each([
  [undefined, ''],
  [0, ''],
  [45, '45с'],
  [60, '1м'],
  [90, '1:30'],
  [605, '10:05'],
  [3600, '60м'],
])('shortens %s seconds', (seconds, text) => {
  expect(formatShortDuration(seconds)).toBe(text)
})

test.each([
  [512, '512 Б'],
  [1536, '1.5 КБ'],
  [1_048_576, '1.0 МБ'],
])('shortens %d bytes', (bytes, text) => {
  expect(formatFileSize(bytes)).toBe(text)
})
