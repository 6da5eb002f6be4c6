/*
 * Checks both sides of each threshold in `rateAdherence`.
 */
import { expect, test } from 'vitest'

import { rateAdherence, type AdherenceRating } from './foodAdherence'

// The limits are 70, 85, 110 and 125% of 2000, and each belongs to the better rating: 1700 is
// still on target.
test.each<[calories: number, AdherenceRating]>([
  [1399, 'farOff'],
  [1400, 'deviation'],
  [1699, 'deviation'],
  [1700, 'onTarget'],
  [2200, 'onTarget'],
  [2201, 'deviation'],
  [2500, 'deviation'],
  [2501, 'farOff'],
])('%d of 2000 kcal is rated %s', (totalCalories, rating) => {
  const day = { date: '2027-03-09', entriesCount: 1, hasDayTotal: false, targetCalories: 2000 }
  expect(rateAdherence({ ...day, totalCalories })).toBe(rating)
})
