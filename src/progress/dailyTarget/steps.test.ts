/*
 * Runs compareSteps against a target of 10,000 steps, with days listed oldest first.
 */
import { expect, test } from 'vitest'

import { compareSteps } from './steps'

const listDays = (steps: number[]) =>
  steps.map((stepsCount, index) => ({
    id: String(index),
    recordedDate: `2026-04-${10 + index}`,
    stepsCount,
  }))

// In the first row the 100 falls out of the last seven days; six of the seven left reach the
// target, which rounds to 86. Counting all eight would give 75.
test.each([
  [
    'the last seven days count',
    [100, 12_000, 9000, 10_000, 10_000, 10_000, 10_000, 10_000],
    86,
    true,
  ],
  ['two of three', [12_000, 9000, 10_000], 67, false],
  ['nothing recorded', [], null, false],
])('%s', (_, steps, completion, isOnTrack) => {
  const target = { targetSteps: 10_000, trainerComment: null }
  const compared = compareSteps(target, listDays(steps))
  expect(compared).toMatchObject({ completion, isOnTrack })
  expect(compared.days[0]?.stepsCount).toBe(steps.at(-1))
})
