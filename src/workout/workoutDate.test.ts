/*
 * Checks which date a workout is recorded under around midnight: each row of the table gives
 * stored results and perhaps a begun date, and is tried once with an evening and once without.
 */
import { expect, test } from 'vitest'

import { findWorkoutDate } from './workoutDate'

const [EVENING, TODAY] = ['2026-04-15', '2026-04-16']
const exercises = [{ id: 'press' }, { id: 'row' }]
const record = (recordedDate: string, ...ids: string[]) =>
  ids.map((exerciseEntryId) => ({ exerciseEntryId, recordedDate }))

test.each([
  ['nothing is recorded', [], undefined, TODAY],
  ['it was begun last evening, elsewhere', record(EVENING, 'press'), undefined, EVENING],
  ['it was finished last evening', record(EVENING, 'press', 'row'), EVENING, TODAY],
  ['the next one has begun', [...record(EVENING, 'press'), ...record(TODAY, 'row')], TODAY, TODAY],
  ['it was begun here, and nothing has arrived', [], EVENING, EVENING],
])('at night, a workout is recorded under the right day when %s', (_, results, begun, date) => {
  const night = { timeZone: 'Europe/Moscow', today: TODAY, evening: EVENING }
  expect(findWorkoutDate(exercises, results, night, begun)).toBe(date)
  // Without an evening, yesterday's results no longer matter, so every row must give today. The
  // begun date is left out here.
  const morning = { ...night, evening: null }
  expect(findWorkoutDate(exercises, results, morning)).toBe(TODAY)
})
