/*
 * Checks that editing a running program leaves earlier dates as they were planned. Edits go
 * through `change`, and the results are read back by date with `scheduleOn` and
 * `countExercisesOn`.
 */
import { expect, test } from 'vitest'

import { durationOf } from './assignments'
import { countExercisesOn, keepFormerPlan, scheduleOn } from './pastPlans'
import type { PlannedDay, ProgramRow } from './plan'
import { dayOf } from './plans.fixture'

const programOf = (days: PlannedDay[]): ProgramRow => ({
  id: 'program',
  trainerId: 'trainer',
  clientId: 'client',
  name: 'Program',
  splitId: 1,
  clientFeedbackModeId: null,
  scheduleModeId: null,
  status: 'Active',
  duration: durationOf('2025-03-03', 4),
  trainingDays: days,
  trainerComments: [],
  allowClientAdHocSubstitutions: false,
  concurrencyVersion: 1,
  workoutDeloads: [],
  createdOnUtc: '2025-03-01T10:00:00.000Z',
})

function change(before: ProgramRow, days: PlannedDay[], today: string): ProgramRow {
  const after = { ...before, trainingDays: days }
  return { ...after, ...keepFormerPlan(before, after, today) }
}

test('each date keeps what was planned then, whatever changes later', () => {
  const begun = programOf([dayOf('a', 'A B', { dayOfWeek: 3 })])
  const moved = change(begun, [dayOf('a', 'A B', { dayOfWeek: 5 })], '2025-03-10')
  // This is a second edit on the same day. Weekday 3 is already kept until 2025-03-09, so weekday
  // 5, which applied to no past date, isn't recorded.
  const grown = change(moved, [dayOf('a', 'B C D', { dayOfWeek: 1 })], '2025-03-10')
  const weekdays = ['2025-03-09', '2025-03-10'].map(
    (date) => scheduleOn(grown, date).trainingDays[0]?.dayOfWeek,
  )
  expect(weekdays).toEqual([3, 1])
  // On the 9th, A and B count. From the 10th, A is gone and C and D have joined B.
  expect(countExercisesOn(grown, 'a', '2025-03-09')).toBe(2)
  expect(countExercisesOn(grown, 'a', '2025-03-10')).toBe(3)
})

// Today is the start date here, so there is no earlier day to keep and B gets no first date.
test('a program that hasn’t begun has no former plan', () => {
  const next = change(
    programOf([dayOf('a', 'A')]),
    [dayOf('a', 'A B', { dayOfWeek: 2 })],
    '2025-03-03',
  )
  expect(next.formerSchedules).toEqual([])
  expect(countExercisesOn(next, 'a', '2025-03-03')).toBe(2)
})
