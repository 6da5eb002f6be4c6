import { afterEach, beforeEach, expect, test, vi } from 'vitest'

import { travelTo } from '@/testing/travel'

import {
  formatDateThere,
  formatDateTime,
  formatFileSize,
  formatPluralCount,
  formatRelativeTime,
  formatShortDate,
  formatShortDuration,
} from './format'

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
  ['2026-04-06T01:30+03:00', 'сейчас'],
  ['2026-04-06T01:29:01+03:00', '59 секунд назад'],
  ['2026-04-06T01:28:30+03:00', '1 минуту назад'],
  ['2026-04-05T02:30+03:00', '23 часа назад'],
  ['2026-04-05T00:10+03:00', 'вчера'],
  ['2026-04-04T23:50+03:00', 'позавчера'],
  ['2026-03-29T12:00+03:00', '1 неделю назад'],
  ['2026-03-07T12:00+03:00', '4 недели назад'],
  ['2026-03-06T23:00+03:00', '1 месяц назад'],
  ['2025-04-07T12:00+03:00', '11 месяцев назад'],
  ['2025-04-06T12:00+03:00', '1 год назад'],
  ['2026-04-06T04:30+03:00', 'через 3 часа'],
  ['2026-04-08T01:00+03:00', 'послезавтра'],
])('%s was %s', (time, text) => {
  expect(formatRelativeTime(time)).toBe(text)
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
  await travelTo('Asia/Makassar')
  expect(formatDateThere('2026-04-05T22:30:00Z', 'Pacific/Honolulu')).toBe('5 апр.')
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
