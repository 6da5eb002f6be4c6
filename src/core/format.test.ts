import { afterEach, beforeEach, expect, test, vi } from 'vitest'

import {
  formatFileSize,
  formatPluralCount,
  formatRelativeTime,
  formatShortDate,
  formatShortDuration,
} from './format'

const SECOND = 1000
const DAY = 86_400 * SECOND

beforeEach(() => {
  // Early on 6 April in Moscow, still 5 April in UTC.
  vi.useFakeTimers({ now: new Date('2026-04-05T22:30:00Z'), toFake: ['Date'] })
})
afterEach(() => {
  vi.useRealTimers()
})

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

test.each([
  [0, 'сейчас'],
  [-59 * SECOND, '59 секунд назад'],
  [-60 * SECOND, '1 минуту назад'],
  [-90 * SECOND, '1 минуту назад'],
  [-DAY, 'вчера'],
  [-8 * DAY, 'на прошлой неделе'],
  [-40 * DAY, 'в прошлом месяце'],
  [3 * 3600 * SECOND, 'через 3 часа'],
])('tells how far off %d ms are', (distance, text) => {
  expect(formatRelativeTime(Date.now() + distance)).toBe(text)
})

test.each([
  ['2026-01-05', '5 янв.'],
  ['2026-04-06', '6 апр.'],
  ['2026-04-05T22:30:00Z', '6 апр.'],
  ['2025-12-31T21:00:00Z', '1 янв.'],
  ['2025-12-31', '31 дек. 2025 г.'],
])('shortens the date %s', (value, text) => {
  expect(formatShortDate(value).replaceAll('\u00A0', ' ')).toBe(text)
})

test('leaves out what is no time at all', () => {
  expect(formatRelativeTime('скоро')).toBe('')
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
