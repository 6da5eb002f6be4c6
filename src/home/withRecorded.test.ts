/*
 * Checks how withRecorded merges what this device knows of workouts into the service's summary.
 * Each row gives the summary, the recorded workout and the trained dates, then the expected
 * workout, streak and marked weekdays, with Monday as 0.
 */
import { expect, test } from 'vitest'

import { emptyDay, workout } from './days.fixture'
import { withRecorded } from './withRecorded'

const THURSDAY = '2026-04-16'
const whole = { ...workout, alreadyRecordedToday: true }
const other = { ...whole, dayId: 'lower' }
const told = {
  ...emptyDay,
  todayWorkout: workout,
  workoutStreak: 3,
  weekWorkouts: [true, false, null, null, null, null, null],
}

// The streak grows only by a day not yet marked: Monday the 13th is already true and leaves it at
// 3, while Thursday makes it 4.
test.each([
  ['nothing that the service has not told', told, undefined, ['2026-04-13'], workout, 3, [0]],
  ['a whole workout', told, whole, ['2026-04-13', THURSDAY], whole, 4, [0, 3]],
  ['half of one', told, workout, [THURSDAY], workout, 4, [0, 3]],
  ['another day than planned', told, other, [THURSDAY], other, 4, [0, 3]],
  ['one of which all was skipped', told, whole, [], whole, 3, [0]],
  ['yesterday’s, and none today', told, undefined, ['2026-04-15'], workout, 4, [0, 2]],
  ['less than another device', { ...told, todayWorkout: whole }, workout, [], whole, 3, [0]],
])('this device knows %s', (_, summary, recorded, dates, todayWorkout, streak, weekdays) => {
  const known = { workout: recorded, trainedDates: new Set(dates) }
  const { weekWorkouts, ...day } = withRecorded(summary, known, THURSDAY)
  expect(day).toMatchObject({ todayWorkout, workoutStreak: streak })
  // Keeps the indexes of true marks; false and null both vanish.
  expect(weekWorkouts.flatMap((mark, weekday) => (mark ? weekday : []))).toEqual(weekdays)
})
