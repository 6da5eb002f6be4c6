import type { CustomFoodInput, FoodItem } from '@/domain/food'

/** The card as it will be found, before anybody has asked for it. */
export const toOwnCard = (
  id: string,
  { servingGrams, ...card }: CustomFoodInput,
  barcode: string | null,
): FoodItem => ({
  ...card,
  id,
  barcode,
  servingAmount: servingGrams,
  energyBasis: 'declared',
  declaredCalories: null,
  correctedOnUtc: null,
  sourceLayer: 'firstParty',
  confidence: 'Good',
  attribution: null,
})
