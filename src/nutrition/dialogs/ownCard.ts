import type { CustomFoodInput, FoodItem } from '@/domain/food'
import { scaleEntry, type DiaryEntry } from '@/domain/foodDiary'

const OWN = {
  energyBasis: 'declared',
  declaredCalories: null,
  correctedOnUtc: null,
  sourceLayer: 'firstParty',
  attribution: null,
} as const

/** The new food as the service will return it, without another request. */
export const toOwnCard = (
  id: string,
  { servingGrams, ...card }: CustomFoodInput,
  barcode: string | null,
): FoodItem => ({ ...OWN, ...card, id, barcode, servingAmount: servingGrams, confidence: 'Good' })

/** Makes a food from a diary entry, for a food that was deleted from the catalogue. */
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
