/*
 * Pins down which recorded measurements a check-in is compared with: a newest record with both its
 * day and its figures counts as its own copy and is passed over, while a difference in either
 * makes that record the answer.
 */
import { expect, test } from 'vitest'

import { findEarlierMeasurements } from './earlierMeasurements'

/**
 * Point 1 comes first here and last in the check-in, so a match also shows that order is ignored.
 */
const record = (id: string, recordedDate: string, waist: number) => ({
  id,
  recordedDate,
  entries: [
    { measurementPointId: 1, value: 91.2 },
    { measurementPointId: 2, value: waist },
  ],
})
/** Sent on the 27th in Moscow, which is still the 26th in UTC. */
const checkin = {
  submittedOnUtc: '2026-12-26T22:30:00Z',
  data: {
    weight: null,
    measurements: [
      { measurementPointId: 2, value: 72.6 },
      { measurementPointId: 1, value: 91.2 },
    ],
    photos: [],
    videos: [],
    answers: [],
  },
}
const former = record('former', '2026-12-20', 73)

test.each([
  ['itself is left out', [record('own', '2026-12-27', 72.6), former], 'former'],
  ['itself is all there is', [record('own', '2026-12-27', 72.6)], undefined],
  ['measured again on that day', [record('again', '2026-12-27', 72.5), former], 'again'],
  ['the same figures on another day', [record('later', '2026-12-28', 72.6), former], 'later'],
])('what a check-in is compared with: %s', (_, recorded, id) => {
  expect(findEarlierMeasurements(recorded, checkin, 'Europe/Moscow')?.id).toBe(id)
})

test('a check-in that tells no time is compared with others, too', () => {
  const recorded = [record('own', '2026-12-27', 72.6), former]
  // With no time to compare, equal figures alone mark the copy.
  const undated = { data: checkin.data }
  expect(findEarlierMeasurements(recorded, undated, 'Europe/Moscow')?.id).toBe('former')
})
