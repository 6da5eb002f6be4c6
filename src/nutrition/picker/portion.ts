/*
 * Helps to enter eaten food: guesses the meal from the hour, suggests an amount and works out what
 * an amount contains. Foods carry their values per 100, and `listFigures` scales them only for an
 * amount that `isAmount` accepts; otherwise the figures are undefined.
 */
import { formatNumber } from '@/core/format'
import { DIARY_LIMITS, findRequiredFault } from '@/domain/figureLimits'
import type { FoodItem } from '@/domain/food'
import { MealType } from '@/domain/foodDiary'
import type { Macros } from '@/domain/nutrition'

/** The most likely meal at that hour. */
export function mealTypeForHour(hour: number): MealType {
  // Lower bounds belong to a range and upper ones don't, so 11 is lunch. The hours from 15 to 16
  // and from 22 to 4 fall through to the snack.
  if (hour >= 5 && hour < 11) return MealType.Breakfast
  if (hour >= 11 && hour < 15) return MealType.Lunch
  if (hour >= 17 && hour < 22) return MealType.Dinner
  return MealType.Snack
}

/** One serving, or 100 if its size is unknown, in whole grams or millilitres. */
export const suggestAmount = ({ servingAmount }: Pick<FoodItem, 'servingAmount'>): number =>
  Math.max(1, Math.round(servingAmount || 100))

export const isAmount = (amount: number | null): amount is number =>
  !findRequiredFault(DIARY_LIMITS.newAmount, amount)

export function macrosForAmount(food: Macros, amount: number): Macros {
  // The division by 100 is split around the rounding to keep one decimal: 30.33 for 150 gives
  // 454.95, then 455, then 45.5.
  const scale = (per100: number): number => Math.round((per100 * amount) / 10) / 10
  return {
    calories: scale(food.calories),
    protein: scale(food.protein),
    fat: scale(food.fat),
    carbs: scale(food.carbs),
  }
}

/** The calories and nutrients of an amount; dashes while there is no valid one. */
export function listFigures(food: FoodItem, amount: number | null) {
  const known = isAmount(amount) ? amount : undefined
  const macros = known && macrosForAmount(food, known)
  const figures = [
    { label: 'Ккал', text: formatNumber(macros && macros.calories) },
    { label: 'Белки', text: formatNumber(macros && macros.protein) },
    { label: 'Жиры', text: formatNumber(macros && macros.fat) },
    { label: 'Углеводы', text: formatNumber(macros && macros.carbs) },
  ]
  // Unknown fiber leaves the row out, while a known 0 keeps it.
  if (food.fiber === null) return figures
  // Keeps up to two decimals: 2.5 for 150 gives 375, then 3.75.
  const fiber = known && Math.round(food.fiber * known) / 100
  return [...figures, { label: 'Клетч.', text: formatNumber(fiber) }]
}
