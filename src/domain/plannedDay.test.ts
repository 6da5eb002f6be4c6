/*
 * Checks which training day falls on a date, for a plan tied to weekdays and for one whose days
 * follow in turn. Each case combines a plan, the recorded results and a date, and compares the
 * name of the day found.
 */
import { expect, test } from 'vitest'

import { findPlannedDay } from './plannedDay'
import { ScheduleMode } from './schedule'

/**
 * Starts on a Monday and ends on a Sunday.
 */
const duration = { startDate: '2026-04-06', endDate: '2026-05-03', weeks: 4 }
/**
 * A day has either a weekday or a number of times per week, never both.
 */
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

/**
 * Called without dates, it gives a day that has never been done.
 */
const recorded = (dayId: string, ...dates: string[]) => ({
  dayId,
  results: dates.map((recordedDate) => ({
    recordedDate,
    createdOnUtc: '',
    status: 'Completed' as const,
  })),
})

// The dates outside the program fall on weekdays that do have a training day, Thursday 2 April and
// Monday 4 May, so only the range check can reject them. The week of 16 April begins on Monday the
// 13th. In the new round, the session of the 10th therefore doesn't count, which leaves two of
// three done and the turn back at the first day.
test.each([
  ['its weekday', byWeekday, [], '2026-04-16', 'Низ'],
  ['another weekday', byWeekday, [], '2026-04-17', undefined],
  ['before the program', byWeekday, [], '2026-04-02', undefined],
  ['after it', byWeekday, [], '2026-05-04', undefined],
  ['the first in turn', inTurn, [], '2026-04-16', 'Верх'],
  [
    'the next in turn',
    inTurn,
    [recorded('Верх', '2026-04-13'), recorded('Низ', '2026-04-15'), recorded('Кардио')],
    '2026-04-16',
    'Кардио',
  ],
  [
    'a new round',
    inTurn,
    [
      recorded('Верх', '2026-04-10'),
      recorded('Низ', '2026-04-13'),
      recorded('Кардио', '2026-04-15'),
    ],
    '2026-04-16',
    'Верх',
  ],
  [
    'a week whose sessions are done',
    inTurn,
    [
      recorded('Верх', '2026-04-13'),
      recorded('Низ', '2026-04-14'),
      recorded('Кардио', '2026-04-15'),
    ],
    '2026-04-16',
    undefined,
  ],
])('%s', (_, program, resultsByDay, date, name) => {
  // The optional chaining turns a null day into undefined, which is why the table expects
  // undefined.
  expect(findPlannedDay(program, resultsByDay, date)?.name).toBe(name)
})
