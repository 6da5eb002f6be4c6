/*
 * Checks the portion helpers, mostly at the borders of their ranges.
 */
import { expect, test } from 'vitest'

import { MealType } from '@/domain/foodDiary'

import { isAmount, macrosForAmount, mealTypeForHour, suggestAmount } from './portion'

// 4 and 10 are the last hours of their ranges; the other rows are the first hours.
test.each([
  [4, MealType.Snack],
  [5, MealType.Breakfast],
  [10, MealType.Breakfast],
  [11, MealType.Lunch],
  [15, MealType.Snack],
  [17, MealType.Dinner],
  [22, MealType.Snack],
])('at %i o’clock it is meal %i', (hour, meal) => expect(mealTypeForHour(hour)).toBe(meal))

// 0 counts as unknown, like null, while 0.3 would round to 0 and is raised to 1.
test.each([
  [150, 150],
  [42.6, 43],
  [0.3, 1],
  [0, 100],
  [null, 100],
])('a serving of %s suggests %i', (servingAmount, amount) => {
  expect(suggestAmount({ servingAmount })).toBe(amount)
})

test.each([
  [null, false],
  [0.9, false],
  [1, true],
  [42.5, true],
  [5000, true],
  [5001, false],
])('an amount of %s can be eaten: %s', (amount, can) => expect(isAmount(amount)).toBe(can))

test('values are those of the amount, to one decimal', () => {
  // The carbs test the rounding: 30.33 per 100 makes 45.495 for 150, shown as 45.5.
  const per100 = { calories: 200, protein: 10, fat: 5, carbs: 30.33 }
  const macros = { calories: 300, protein: 15, fat: 7.5, carbs: 45.5 }
  expect(macrosForAmount(per100, 150)).toEqual(macros)
})
