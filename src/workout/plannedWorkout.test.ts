/*
 * Checks which training day findPlannedDay picks for a date, with one program tied to weekdays and
 * one whose days follow in turn. The weekday program ignores past results, while the other depends
 * on them.
 */
import { expect, test } from 'vitest'

import { ScheduleMode } from '@/domain/schedule'

import { findPlannedDay } from './plannedWorkout'

const duration = { startDate: '2026-04-06', endDate: '2026-05-03', weeks: 4 }
const toDay = (name: string, order: number, dayOfWeek: number | null) => ({
  id: name,
  name,
  order,
  dayOfWeek,
  timesPerWeek: dayOfWeek === null ? 1 : null,
  exercises: [],
})
const byWeekday = {
  duration,
  scheduleModeId: ScheduleMode.Weekdays,
  trainingDays: [toDay('Верх', 1, 1), toDay('Низ', 2, 4)],
}
const inTurn = {
  duration,
  scheduleModeId: ScheduleMode.Frequency,
  trainingDays: [toDay('Верх', 1, null), toDay('Низ', 2, null), toDay('Кардио', 3, null)],
}

const trained = (trainingDayId: string, lastCompletedDate: string | null) => ({
  trainingDayId,
  lastCompletedDate,
})

// 2026-04-16 is a Thursday, getDay() 4, hence 'Низ'. The dates outside the program are a Thursday
// and a Monday, both training weekdays, so only the start and end dates rule them out. In the new
// round 'Кардио', third of three, came last, so 'Верх' follows.
test.each([
  ['its weekday', byWeekday, [], '2026-04-16', 'Низ'],
  ['another weekday', byWeekday, [], '2026-04-17', undefined],
  ['before the program', byWeekday, [], '2026-04-02', undefined],
  ['after it', byWeekday, [], '2026-05-04', undefined],
  ['the first in turn', inTurn, [], '2026-04-16', 'Верх'],
  [
    'the next in turn',
    inTurn,
    [trained('Верх', '2026-04-13'), trained('Низ', '2026-04-15'), trained('Кардио', null)],
    '2026-04-16',
    'Кардио',
  ],
  [
    'a new round',
    inTurn,
    [trained('Верх', '2026-04-10'), trained('Низ', '2026-04-13'), trained('Кардио', '2026-04-15')],
    '2026-04-16',
    'Верх',
  ],
])('%s', (_, program, daysStatus, date, name) => {
  expect(findPlannedDay(program, daysStatus, date)?.name).toBe(name)
})
