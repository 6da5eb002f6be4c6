/*
 * Checks the arithmetic of schedules and the Russian texts made from them. The cases dwell on
 * missing values and on zero, which is a real value both as a weekday (Sunday) and as a planned
 * number of sessions.
 */
import { describe, expect, test } from 'vitest'

import {
  ScheduleMode,
  TIMES_PER_WEEK_OPTIONS,
  WEEKDAY_LABELS,
  WEEKDAY_OPTIONS,
  buildWeekdaysByDayId,
  clampTimesPerWeek,
  completionPercentage,
  countSessionsPerWeek,
  defaultWeekdayForDay,
  formatDaySchedule,
  formatDayScheduleForMode,
  formatSessionsPerWeek,
  toFrequencySchedule,
} from './schedule'

/**
 * Day b has neither field set, so it shows the fallbacks. Day c falls on Sunday, whose 0 must not
 * be taken for a missing weekday.
 */
const days = [
  { id: 'a', dayOfWeek: 5, timesPerWeek: 3 },
  { id: 'b', dayOfWeek: null, timesPerWeek: null },
  { id: 'c', dayOfWeek: 0, timesPerWeek: 2 },
]

// Halves round up before the range is applied. Infinity counts as unreadable and gives 1, not the
// upper limit of 7, and numeric text isn't parsed.
test.each([
  [null, 1],
  [undefined, 1],
  [0, 1],
  [2.5, 3],
  [9, 7],
  [Infinity, 1],
  ['4', 1],
])('%j sessions a week count as %i', (times, clamped) => {
  expect(clampTimesPerWeek(times)).toBe(clamped)
})

test('sessions a week follow the schedule mode', () => {
  const { Frequency, Weekdays } = ScheduleMode
  // By frequency the days add up to 3 + 1 + 2 = 6, the empty day counting as one. Otherwise each
  // day is one session.
  expect(countSessionsPerWeek({ scheduleModeId: Frequency, trainingDays: days })).toBe(6)
  expect(countSessionsPerWeek({ scheduleModeId: Weekdays, trainingDays: days })).toBe(3)
  expect(countSessionsPerWeek({ scheduleModeId: null, trainingDays: days })).toBe(3)
  expect(countSessionsPerWeek(null)).toBe(0)
})

test('completion is a whole percentage, also when nothing is planned', () => {
  expect(completionPercentage(5, 24)).toBe(21)
  expect(completionPercentage(5, 0)).toBe(0)
})

test('new days run through the week from Monday', () => {
  // Position 7 is Sunday, number 0, and position 8 begins the next week.
  expect([1, 6, 7, 8].map(defaultWeekdayForDay)).toEqual([1, 6, 0, 1])
})

test('days without a weekday get that of their place', () => {
  // Day b is second in the list and gets Tuesday. The mode passed here is Frequency: weekdays are
  // built whatever the mode.
  expect(buildWeekdaysByDayId({ scheduleModeId: 2, trainingDays: days })).toEqual({
    a: 5,
    b: 2,
    c: 0,
  })
})

describe('texts', () => {
  // The third day has a weekday out of range, for which the two formatters fall back differently:
  // a general text in one, an empty text in the other.
  test.each([
    [{ dayOfWeek: 3, timesPerWeek: null }, 'Среда', '1 раз/нед.', 'Среда'],
    [{ dayOfWeek: null, timesPerWeek: 2 }, '2 раза/нед.', '2 раза/нед.', 'День недели'],
    [{ dayOfWeek: 9, timesPerWeek: null }, 'День недели', '1 раз/нед.', ''],
  ])('of %j', (day, byItself, byFrequency, byWeekday) => {
    expect(formatDaySchedule(day)).toBe(byItself)
    expect(formatDayScheduleForMode(day, true)).toBe(byFrequency)
    expect(formatDayScheduleForMode(day, false)).toBe(byWeekday)
  })

  test('of a template prefer the planned sessions to the days, also when none are planned', () => {
    expect(formatSessionsPerWeek({ plannedSessionCount: 0, trainingDayCount: 3 })).toBe(
      '0 тренировок/нед.',
    )
    expect(formatSessionsPerWeek({ trainingDayCount: 3 })).toBe('3 тренировки/нед.')
  })
})

test('a day by frequency loses its weekday', () => {
  expect(toFrequencySchedule({ dayOfWeek: 4, timesPerWeek: null })).toEqual({
    dayOfWeek: null,
    timesPerWeek: 1,
  })
})

test('weeks begin on Monday, weekday numbers on Sunday', () => {
  expect(WEEKDAY_OPTIONS.map((option) => option.value)).toEqual([1, 2, 3, 4, 5, 6, 0])
  expect(WEEKDAY_OPTIONS.at(-1)?.label).toBe('Воскресенье')
  expect(WEEKDAY_LABELS[0]).toBe('Воскресенье')
})

test('sessions a week agree with their number', () => {
  expect(TIMES_PER_WEEK_OPTIONS.map((option) => option.label)).toEqual([
    '1 раз/нед.',
    '2 раза/нед.',
    '3 раза/нед.',
    '4 раза/нед.',
    '5 раз/нед.',
    '6 раз/нед.',
    '7 раз/нед.',
  ])
})
