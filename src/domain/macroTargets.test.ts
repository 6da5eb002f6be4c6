/*
 * Checks the rounding of scaled targets.
 */
import { expect, test } from 'vitest'

import { scaleTargets } from './macroTargets'

// 1850 × 1.15 is 2127.5 and becomes 2128; carbs of 0.115 fall back to 0.1.
test.each([
  [
    { calories: 2000, protein: 150, fat: 70, carbs: 200 },
    { calories: 2300, protein: 172.5, fat: 80.5, carbs: 230 },
  ],
  [
    { calories: 1850, protein: 0, fat: null, carbs: 0.1 },
    { calories: 2128, protein: 0, fat: null, carbs: 0.1 },
  ],
])('15%% more than %j', (targets, more) => {
  expect(scaleTargets(targets, 1.15)).toEqual(more)
})
