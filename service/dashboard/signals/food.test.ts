/*
 * Pins down the limits of the two food watches. Each row describes a diary by days before a fixed
 * date, and `historyOf` turns it into the part of a history that the watches read. Many rows lie
 * just inside or just outside a limit, so shifting a limit by one should make a row fail.
 */
import { expect, test } from 'vitest'

import type { MacroTargets } from '@/domain/nutrition'

import { addDays } from '../../dates'
import { chronicLowProtein, lapsedFoodLogging } from './food'

const TODAY = '2026-04-20'
const target: MacroTargets = { calories: 2000, protein: 100, fat: 70, carbs: 240 }

/** A food diary. The keys are days before today, the values grams of protein. */
function historyOf(proteinByAge: Record<number, number | null>, hasTarget = true) {
  // Whole-number keys are listed in ascending order, newest day first, so the reversal puts the
  // oldest first. The key -1 is no such index and ends up at the front, which changes nothing,
  // since the watch skips days from today on.
  const foodDays = Object.entries(proteinByAge)
    .map(([age, protein]) => ({
      date: addDays(TODAY, -Number(age)),
      eaten: { calories: 1900, protein: protein ?? 0, fat: 60, carbs: 200 },
      protein,
      target,
    }))
    .toReversed()
  return { client: {}, foodDays, hasTargetOn: () => hasTarget }
}

const daysAgo = (...ages: number[]) => Object.fromEntries(ages.map((age) => [age, 90]))

// With the last entry 6 days ago, 5 silent days lie between it and today. Its fortnight reaches
// back to 19 days ago, which is why 19 completes the four days and 20 does not.
test.each([
  ['five days without a word after a steady fortnight', daysAgo(6, 7, 8, 19), 5],
  ['four days are a long weekend', daysAgo(5, 6, 7, 8), null],
  ['three days were never a habit', daysAgo(6, 7, 8, 20), null],
  ['whoever wrote yesterday is back', daysAgo(1, 7, 8, 9, 10), null],
  ['today is not over, and tomorrow is only planned', daysAgo(-1, 0, 9, 10, 11, 12), 8],
])('%s', (_, days, silence) => {
  const found = lapsedFoodLogging(historyOf(days), TODAY)?.description ?? null
  // The spaces keep 5 from matching a number such as 15.
  expect(found).toEqual(silence === null ? null : expect.stringContaining(` ${silence} `))
})

test('nobody is expected to write down food without a target', () => {
  const history = historyOf(daysAgo(6, 7, 8, 9), false)
  expect(lapsedFoodLogging(history, TODAY)).toBeNull()
})

// Low days must make up 70%: 3 of 4 and 5 of 7 are enough, 2 of 4 are not. Day 8 lies outside the
// week.
test.each([
  ['less than four fifths on most days', { 1: 79, 2: 60, 3: 79, 4: 95 }, true],
  ['exactly four fifths is enough', { 1: 80, 2: 80, 3: 79, 4: 79 }, false],
  ['two of three days are too few to tell', { 1: 50, 2: 50, 3: 50, 8: 50 }, false],
  ['totals without protein tell nothing', { 1: 50, 2: 50, 3: 50, 4: null }, false],
  ['seven days of ten', { 1: 50, 2: 50, 3: 50, 4: 50, 5: 50, 6: 90, 7: 90 }, true],
])('protein: %s', (_, protein, isLow) => {
  expect(chronicLowProtein(historyOf(protein), TODAY) !== null).toBe(isLow)
})
