import type { DiaryEntryAnswer } from './foodDiary'

/** Oats for breakfast, of 3.5 kcal a gram. */
export const oatsEaten = (id: string, amount: number): DiaryEntryAnswer => ({
  id,
  catalogItemId: 'oats',
  foodName: 'Овсяные хлопья',
  foodBrand: null,
  amount,
  amountUnit: 'g',
  sourceLayer: 'firstParty',
  mealType: 'Breakfast',
  consumedAt: '2027-03-10T06:00:00Z',
  macros: { calories: amount * 3.5, protein: 0.1, fat: 0.2, carbs: 0 },
  createdByTrainerId: null,
})
