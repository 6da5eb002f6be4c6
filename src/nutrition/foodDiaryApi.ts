import type { LocalDate } from '@/core/dates'
import { apiClient, apiV2Client, readJson, readJsonOrNull, readVoid } from '@/core/http'
import { pathTo } from '@/core/path'
import {
  toFavoriteFood,
  toFoodItem,
  toTopUsedFood,
  type BarcodeLookupResult,
  type CatalogItem,
  type CustomFoodInput,
  type FavoriteFood,
  type FoodItem,
  type FoodSearchPage,
  type TopUsedFood,
} from '@/domain/food'
import {
  toDiaryDay,
  type DayTotal,
  type DiaryDay,
  type DiaryDayAnswer,
  type MealType,
  type NewDiaryEntry,
} from '@/domain/foodDiary'

import type { DiaryScope } from './scope'

type Scope = Pick<DiaryScope, 'paths'>

async function readList<Answer, Item>(
  pending: Promise<Response>,
  toItem: (answer: Answer) => Item,
): Promise<Item[]> {
  return (await readJson<Answer[]>(pending)).map(toItem)
}

/** What everybody finds in the same place. */
export const foodApi = {
  searchFoods: async (q: string, page = 1, pageSize = 20): Promise<FoodSearchPage> => {
    const searchParams = { q, page, pageSize, favoritesOnly: false }
    const found = await readJson<FoodSearchPage<CatalogItem>>(
      apiV2Client.get('my/food/search', { searchParams }),
    )
    return { ...found, items: found.items.map(toFoodItem) }
  },

  getFood: async (foodId: string): Promise<FoodItem> =>
    toFoodItem(await readJson(apiV2Client.get(pathTo`my/food/${foodId}`))),

  /** Null for a code that the service doesn't know. */
  getFoodByBarcode: (code: string): Promise<BarcodeLookupResult | null> =>
    readJsonOrNull(apiClient.get(pathTo`my/food/barcode/${code}`)),

  /** Stays with who makes it; the code leads to it from then on. Answers its id. */
  createBarcodeFood: (barcode: string, json: CustomFoodInput): Promise<string> =>
    readJson(apiClient.post(pathTo`my/food/barcode/${barcode}/community`, { json })),
}

export const foodDiaryApi = ({ paths: { diary, ownFoods } }: Scope) => ({
  getDiaryDay: async (date: LocalDate): Promise<DiaryDay> =>
    toDiaryDay(await readJson<DiaryDayAnswer>(apiV2Client.get(pathTo`${diary}/day/${date}`))),

  addDiaryEntry: ({ foodId, amountGrams, ...entry }: NewDiaryEntry): Promise<void> =>
    readVoid(
      apiV2Client.post(pathTo`${diary}/entries`, {
        json: { ...entry, catalogItemId: foodId, amount: amountGrams },
      }),
    ),

  deleteDiaryEntry: (entryId: string): Promise<void> =>
    readVoid(apiV2Client.delete(pathTo`${diary}/entries/${entryId}`)),

  setDiaryEntryMealType: (entryId: string, mealTypeId: MealType): Promise<void> =>
    readVoid(
      apiV2Client.patch(pathTo`${diary}/entries/${entryId}/meal-type`, { json: { mealTypeId } }),
    ),

  setDiaryEntryAmount: (entryId: string, amount: number): Promise<void> =>
    readVoid(apiV2Client.patch(pathTo`${diary}/entries/${entryId}/amount`, { json: { amount } })),

  setDiaryEntryFood: (entryId: string, catalogItemId: string): Promise<void> =>
    readVoid(
      apiV2Client.patch(pathTo`${diary}/entries/${entryId}/food`, { json: { catalogItemId } }),
    ),

  setDayTotal: (date: LocalDate, json: DayTotal): Promise<void> =>
    readVoid(apiV2Client.put(pathTo`${diary}/day/${date}/total`, { json })),

  clearDayTotal: (date: LocalDate): Promise<void> =>
    readVoid(apiV2Client.delete(pathTo`${diary}/day/${date}/total`)),

  listTopUsedFoods: (limit: number): Promise<TopUsedFood[]> =>
    readList(
      apiV2Client.get(pathTo`${diary}/top-used`, { searchParams: { limit } }),
      toTopUsedFood,
    ),

  listFavoriteFoods: (): Promise<FavoriteFood[]> =>
    readList(apiV2Client.get(pathTo`${ownFoods}/favorites`), toFavoriteFood),

  addFavoriteFood: (foodId: string): Promise<void> =>
    readVoid(apiV2Client.post(pathTo`${ownFoods}/${foodId}/favorite`)),

  removeFavoriteFood: (foodId: string): Promise<void> =>
    readVoid(apiV2Client.delete(pathTo`${ownFoods}/${foodId}/favorite`)),

  listCustomFoods: (): Promise<FoodItem[]> =>
    readList(apiV2Client.get(pathTo`${ownFoods}/custom`), toFoodItem),

  /** Answers its id. */
  createCustomFood: (json: CustomFoodInput): Promise<string> =>
    readJson(apiClient.post(pathTo`${ownFoods}/custom`, { json })),

  deleteCustomFood: (foodId: string): Promise<void> =>
    readVoid(apiV2Client.delete(pathTo`${ownFoods}/custom/${foodId}`)),
})
