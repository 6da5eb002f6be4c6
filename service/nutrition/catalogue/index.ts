import { idFor } from '../../ids'
import { keepFood, type FoodRow } from '../foods'
import { basics } from './basics'
import { dishes, drinks } from './dishes'
import type { BaseFood } from './food'
import { packaged } from './packaged'

/** Uses the prefix 29, which is reserved for internal codes and never printed on products. */
export function barcodeOf(number: number): string {
  const digits = `29${String(number).padStart(10, '0')}`
  const sum = [...digits].reduce(
    (sum, digit, index) => sum + Number(digit) * (index % 2 ? 3 : 1),
    0,
  )
  return `${digits}${(10 - (sum % 10)) % 10}`
}

/** Derived from the name, which is unique in the base. */
export const baseFoodId = (name: string): string => idFor('food', name)

export function keepBaseFood(
  id: string,
  [name, [calories, protein, fat, carbs, fiber = null], servingAmount = null]: BaseFood,
  { quantityUnit = 'g', ...details }: Partial<FoodRow> = {},
): void {
  const macrosPer100 = { calories, protein, fat, carbs, fiber }
  keepFood(name, { id, brand: null, macrosPer100, servingAmount, quantityUnit }, details)
}

/** The origin of foods from open data, which declare calories without those of fibre. */
const imported = ([, [calories, , , , fiber]]: BaseFood): Partial<FoodRow> => ({
  sourceLayer: 'openFoodFacts',
  confidence: 'medium',
  attribution: 'Open Food Facts, ODbL',
  ...(fiber && {
    energyBasis: 'recomputedWithFiber',
    declaredCalories: Math.round(calories - 2 * fiber),
  }),
})

/** Foods that all people can find. */
export function seedFoods(): void {
  const keep = (food: BaseFood, details: Partial<FoodRow>): void =>
    keepBaseFood(baseFoodId(food[0]), food, details)
  for (const food of [...basics, ...dishes]) keep(food, { confidence: 'verified' })
  for (const food of drinks) keep(food, { confidence: 'verified', quantityUnit: 'ml' })
  let number = 0
  for (const { brand, unit: quantityUnit, isImported, foods } of packaged) {
    for (const food of foods) {
      const barcode = barcodeOf(++number)
      keep(food, { brand, barcode, quantityUnit, ...(isImported && imported(food)) })
    }
  }
}
