/*
 * Checks how sessions are counted, how personal records are marked and how the exercise search
 * matches. The programs here start on Monday, 3 March 2025, and the expected counts follow from
 * the weekdays in each range. Only dates and statuses matter to the counts, so the results are cut
 * down to those fields.
 */
import { expect, test } from 'vitest'

import { ExerciseType } from '@/domain/exercise'
import { ScheduleMode } from '@/domain/schedule'

import { matchesSearch } from '../exercises/search'
import { durationOf } from '../programs/assignments'
import { dayOf } from '../programs/plans.fixture'
import {
  countCompletedSessions,
  countDueSessions,
  countPlannedSessions,
  markRecords,
} from './sessions'

// The first two rows share a day and a date and make one session, since one of them was done. The
// third is a second session, and the last adds nothing.
test('a session counts once, and only when something was done', () => {
  const result = (
    trainingDayId: string,
    recordedDate: string,
    status: 'Completed' | 'Skipped',
  ) => ({
    trainingDayId,
    recordedDate,
    status,
  })
  expect(
    countCompletedSessions([
      result('a', '2025-03-03', 'Completed'),
      result('a', '2025-03-03', 'Skipped'),
      result('b', '2025-03-03', 'Completed'),
      result('a', '2025-03-05', 'Skipped'),
    ]),
  ).toBe(2)
})

// Days are planned for Monday and Thursday. The range that starts in February is cut to 3 and 4
// March and so holds one Monday. By frequency, seven days each add 4 / 7 of a session, which makes
// 4.
test.each([
  ['a week of weekdays', ScheduleMode.Weekdays, '2025-03-10', '2025-03-16', 2],
  ['one weekday', ScheduleMode.Weekdays, '2025-03-10', '2025-03-10', 1],
  ['a week by frequency', ScheduleMode.Frequency, '2025-03-10', '2025-03-16', 4],
  ['what lies outside of the program', ScheduleMode.Weekdays, '2025-02-01', '2025-03-04', 1],
  ['the time after it', ScheduleMode.Weekdays, '2025-06-01', '2025-06-30', 0],
])('planned sessions of %s', (_, scheduleModeId, from, to, sessions) => {
  const trainingDays = [
    dayOf('a', '', { dayOfWeek: 1, timesPerWeek: 3 }),
    dayOf('b', '', { dayOfWeek: 4, timesPerWeek: 1 }),
  ]
  const program = { scheduleModeId, trainingDays, duration: durationOf('2025-03-03', 4) }
  expect(countPlannedSessions(program, from, to)).toBe(sessions)
})

test('later changes of a schedule don’t change what was planned, and nobody misses a pause', () => {
  const duration = durationOf('2025-03-03', 4)
  const trainingDays = [dayOf('a', '', { dayOfWeek: 5 }), dayOf('b', '', { dayOfWeek: 2 })]
  const former = [dayOf('a', '', { dayOfWeek: 3 })]
  // The former plan gives Wednesday the 5th. From the 10th the new one gives the 11th, 14th, 18th
  // and 21st, five in all.
  const formerSchedules = [{ scheduleModeId: null, trainingDays: former, until: '2025-03-10' }]
  const program = { scheduleModeId: null, trainingDays, duration, formerSchedules }
  // a Wednesday by the former plan, then Tuesdays and Fridays
  expect(countPlannedSessions(program, '2025-03-03', '2025-03-23')).toBe(5)
  // The absence covers the 14th and the 18th. Its last day counts as away too, so three sessions
  // remain.
  const client = { absences: [{ from: '2025-03-12', until: '2025-03-18' }] }
  expect(countPlannedSessions(program, '2025-03-03', '2025-03-23', client)).toBe(3)
})

test('a workout of today does not make up for one that was missed', () => {
  const trainingDays = [dayOf('a', '', { dayOfWeek: 1 }), dayOf('b', '', { dayOfWeek: 4 })]
  const duration = durationOf('2025-03-03', 4)
  const program = { scheduleModeId: ScheduleMode.Weekdays, trainingDays, duration }
  // Today is Monday the 10th. Training on the 3rd leaves two sessions due, the 3rd and the 6th.
  // Training today adds today's session to them, so the missed ones stay due.
  const countDue = (recordedDate: string): number => {
    const results = [{ recordedDate, status: 'Completed' } as const]
    return countDueSessions(program, results, '2025-03-03', '2025-03-10')
  }
  expect([countDue('2025-03-03'), countDue('2025-03-10')]).toEqual([2, 3])
})

test('a set is a record when it beats earlier sessions, but not the first time', () => {
  const first = markRecords([{ setNumber: 1, weight: 60, reps: 8 }], {})
  expect(first.sets).toEqual([{ setNumber: 1, weight: 60, reps: 8 }])
  // Both sets beat the former 60 kg, but only the first to reach the new best is marked. Eight
  // repetitions merely equal the old best and earn nothing.
  const sets = [
    { setNumber: 1, weight: 62.5, reps: 8 },
    { setNumber: 2, weight: 62.5, reps: 6 },
  ]
  const second = markRecords(sets, first.bests)
  expect(second.sets).toEqual([{ ...sets[0], isMaxWeightPr: true }, sets[1]])
  expect(markRecords(sets, second.bests).sets).toEqual(sets)
})

// Words match in any order and by their beginnings, a blank term filters nothing, and one fitting
// muscle group of several is enough.
test.each([
  [{ searchTerm: 'тяга румын' }, true],
  [{ searchTerm: 'RDL' }, true],
  [{ searchTerm: 'жим' }, false],
  [{ searchTerm: '  ', muscleGroupIds: [1, 12] }, true],
  [{ muscleGroupIds: [1] }, false],
  [{ equipmentTypeId: 1, exerciseTypeId: 1 }, true],
  [{ exerciseTypeId: 2 }, false],
])('searching exercises by %j', (search, isFound) => {
  const exercise = {
    name: 'Румынская тяга',
    aliases: ['RDL'],
    exerciseTypeId: ExerciseType.Strength,
    equipmentTypeId: 1,
    muscleGroups: [{ id: 12 }],
  }
  expect(matchesSearch(exercise, search)).toBe(isFound)
})
