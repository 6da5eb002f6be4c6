import type { CustomFoodInput, FoodItem } from '@/domain/food'
import { scaleEntry, type DiaryEntry } from '@/domain/foodDiary'

const OWN = {
  energyBasis: 'declared',
  declaredCalories: null,
  correctedOnUtc: null,
  sourceLayer: 'firstParty',
  attribution: null,
} as const

/** The card as it will be found, before anybody has asked for it. */
export const toOwnCard = (
  id: string,
  { servingGrams, ...card }: CustomFoodInput,
  barcode: string | null,
): FoodItem => ({ ...OWN, ...card, id, barcode, servingAmount: servingGrams, confidence: 'Good' })

/** For a food that the catalogue no longer has. */
export const toCardOfEntry = (entry: DiaryEntry): FoodItem => ({
  ...OWN,
  id: entry.foodId,
  name: entry.foodName,
  brand: entry.foodBrand,
  ...scaleEntry(entry, 100),
  fiber: null,
  quantityUnit: entry.amountUnit,
  servingAmount: null,
  barcode: null,
  confidence: 'Low',
})
