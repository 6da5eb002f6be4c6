/*
 * Checks the ids of the three suggested dates, in order, across month and year ends.
 */
import { expect, test } from 'vitest'

import { listSnoozeDates } from './snoozeDates'

// Two dates may coincide: on a Sunday tomorrow is Monday, on a Monday the next one is a week off.
test.each([
  ['a Sunday', '2026-04-19', ['2026-04-20', '2026-04-20', '2026-04-26']],
  ['a Monday', '2026-04-20', ['2026-04-21', '2026-04-27', '2026-04-27']],
  ['the last Saturday of a month', '2026-10-31', ['2026-11-01', '2026-11-02', '2026-11-07']],
  ["New Year's Eve", '2026-12-31', ['2027-01-01', '2027-01-04', '2027-01-07']],
])('on %s', (_day, today, dates) => {
  expect(listSnoozeDates(today).map(({ id }) => id)).toEqual(dates)
})
