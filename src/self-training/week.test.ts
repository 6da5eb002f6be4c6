/*
 * Checks that weeks turn every seven days from the start and stay between 1 and 4.
 */
import { expect, test } from 'vitest'

import { findWeek } from './week'

test.each([
  ['2030-04-26', 1],
  ['2030-05-01', 1],
  ['2030-05-07', 1],
  ['2030-05-08', 2],
  ['2030-05-16', 3],
  ['2030-07-01', 4],
])('on %s a program of four weeks is in week %i', (today, week) => {
  expect(findWeek({ startDate: '2030-05-01', weeks: 4 }, today)).toBe(week)
})
