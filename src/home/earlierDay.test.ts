/*
 * Checks what carryOver keeps, recounts and drops when Thursday's summary serves a later day. Each
 * row gives the later date, its workout and kind of day, then the expected days remaining,
 * calories and mark of Monday.
 */
import { expect, test } from 'vitest'

import type { DashboardSummary } from '@/domain/clientHome'

import { emptyDay, workout } from './days.fixture'
import { carryOver } from './earlierDay'

/** The summary of a Thursday with a recorded workout. */
const thursday: DashboardSummary = {
  ...emptyDay,
  pendingCheckin: { checkInId: 'weekly', dueDate: '2026-04-17', daysRemaining: 1 },
  nextCheckin: { nextDueDate: '2026-04-18', daysRemaining: 2 },
  todayWorkout: { ...workout, alreadyRecordedToday: true },
  currentWeight: { currentWeight: 68.4, trend: 'down', weeklyChange: -0.46 },
  nutritionPlan: { calories: 2140, protein: 150, fat: 65, carbs: 230, isTrainingDay: true },
  weekWorkouts: [true, null, false, true, null, null, null],
}

// From the 16th to the 20th four days pass, so 1 and 2 days remaining become -3 and -2. The 20th
// is a Monday, so the marks of the old week are cleared.
test.each([
  ['the next day, with a training', '2026-04-17', workout, true, [0, 1], 2140, true],
  ['the next day, without one', '2026-04-17', null, false, [0, 1], undefined, true],
  ['a training on no fixed day', '2026-04-17', workout, false, [0, 1], undefined, true],
  ['a day without a known plan', '2026-04-18', undefined, false, [-1, 0], undefined, true],
  ['the next week', '2026-04-20', workout, true, [-3, -2], 2140, null],
])('%s', (_, today, todayWorkout, isTrainingDay, daysRemaining, calories, monday) => {
  const day = { date: '2026-04-16', summary: thursday }
  const carried = carryOver(day, today, todayWorkout, isTrainingDay)
  expect(carried.todayWorkout).toBe(todayWorkout)
  expect([carried.pendingCheckin?.daysRemaining, carried.nextCheckin?.daysRemaining]).toEqual(
    daysRemaining,
  )
  // Thursday was a training day, so its calories stay only in rows that are training days, too.
  expect(carried.nutritionPlan?.calories).toBe(calories)
  expect(carried.weekWorkouts[0]).toBe(monday)
  expect(carried.currentWeight).toBe(thursday.currentWeight)
})
