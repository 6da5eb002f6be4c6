/*
 * Turns calls about foods and diaries into HTTP requests, and most answers about foods and days
 * into domain objects through converters such as toDiaryDay. The factories get the paths of a
 * scope and build every address from them, so the same methods serve whichever diary the scope
 * belongs to. Nothing is cached here: a method sends one request through one of the two API
 * clients, and the reader around it settles whether the caller gets JSON, null, a list or nothing.
 * Showing a change early and coping with lost answers is left to the diary writes.
 */
import type { LocalDate } from '@/core/dates'
import {
  apiClient,
  apiV2Client,
  readGone,
  readJson,
  readJsonOrNull,
  readList,
  readVoid,
} from '@/core/http'
import { pathTo } from '@/core/path'
import type { DayType } from '@/domain/dayType'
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

import type { DiaryScope, OwnDiaryScope } from './scope'

async function readFoods<Answer, Item>(
  pending: Promise<Response>,
  toItem: (answer: Answer) => Item,
): Promise<Item[]> {
  // map also passes the index and the whole array, so a converter given here must not have an
  // optional second parameter.
  return (await readList<Answer>(pending)).map(toItem)
}

/** Requests that are the same for trainers and clients. */
export const foodApi = {
  /** Null for an unknown barcode. */
  getFoodByBarcode: (code: string): Promise<BarcodeLookupResult | null> =>
    readJsonOrNull(apiClient.get(pathTo`my/food/barcode/${code}`)),

  /** Creates a food that only its creator finds by the barcode. Resolves to its id. */
  createBarcodeFood: (barcode: string, json: CustomFoodInput): Promise<string> =>
    readJson(apiClient.post(pathTo`my/food/barcode/${barcode}/community`, { json })),

  /** Changes the food for everybody. Existing diary entries keep their values. */
  correctFood: (
    foodId: string,
    { name, brand, quantityUnit, servingGrams, ...macrosPer100 }: CustomFoodInput,
  ): Promise<void> => {
    // Whatever is not named in the parameter list ends up in macrosPer100. A field added to
    // CustomFoodInput that is no nutrient must therefore be named there too, or it is sent among
    // the nutrients.
    const json = { name, brand, macrosPer100, quantityUnit, servingAmount: servingGrams }
    return readVoid(apiV2Client.post(pathTo`food/${foodId}/corrections`, { json }))
  },
}

/**
 * The paths and the eater are fixed when the object is created. That lets a write keep addressing
 * the diary it started with while another one is being opened.
 */
export const foodDiaryApi = ({
  paths: { diary, foods },
  eater,
}: Pick<DiaryScope, 'paths' | 'eater'>) => ({
  searchFoods: async (q: string, page = 1, pageSize = 20): Promise<FoodSearchPage> => {
    // With a client, all fields of eater become search parameters; otherwise favoritesOnly is sent
    // in their place.
    const ofWhom = eater.clientId ? eater : { favoritesOnly: false }
    const searchParams = { q, page, pageSize, ...ofWhom }
    const found = await readJson<FoodSearchPage<CatalogItem>>(
      apiV2Client.get(pathTo`${foods}/search`, { searchParams }),
    )
    return { ...found, items: found.items.map(toFoodItem) }
  },

  // Unlike in searchFoods, eater is passed on here whether or not it has a clientId.
  getFood: async (foodId: string): Promise<FoodItem> =>
    toFoodItem(
      await readJson(apiV2Client.get(pathTo`${foods}/${foodId}`, { searchParams: eater })),
    ),

  // Diary writes also call this after a lost answer, to see whether their change has arrived, so
  // it has to ask the service and not return a cached day.
  getDiaryDay: async (date: LocalDate): Promise<DiaryDay> =>
    toDiaryDay(await readJson<DiaryDayAnswer>(apiV2Client.get(pathTo`${diary}/day/${date}`))),

  // foodId and amountGrams are taken out of the entry because the request calls them catalogItemId
  // and amount. The other fields are sent under their own names.
  addDiaryEntry: ({ foodId, amountGrams, ...entry }: NewDiaryEntry): Promise<void> =>
    readVoid(
      apiV2Client.post(pathTo`${diary}/entries`, {
        json: { ...entry, catalogItemId: foodId, amount: amountGrams },
      }),
    ),

  deleteDiaryEntry: (entryId: string): Promise<void> =>
    readGone(apiV2Client.delete(pathTo`${diary}/entries/${entryId}`)),

  setDiaryEntryMealType: (entryId: string, mealTypeId: MealType): Promise<void> =>
    readVoid(
      apiV2Client.patch(pathTo`${diary}/entries/${entryId}/meal-type`, { json: { mealTypeId } }),
    ),

  setDiaryEntryAmount: (entryId: string, amount: number): Promise<void> =>
    readVoid(apiV2Client.patch(pathTo`${diary}/entries/${entryId}/amount`, { json: { amount } })),

  // Resolves to nothing, so useRelinkDiaryEntryFood puts the new food into the cached days itself.
  // The same request may be sent again after a lost answer.
  setDiaryEntryFood: (entryId: string, catalogItemId: string): Promise<void> =>
    readVoid(
      apiV2Client.patch(pathTo`${diary}/entries/${entryId}/food`, { json: { catalogItemId } }),
    ),

  // Takes no null: useSetDayTotal calls clearDayTotal when the total is to be removed.
  setDayTotal: (date: LocalDate, json: DayTotal): Promise<void> =>
    readVoid(apiV2Client.put(pathTo`${diary}/day/${date}/total`, { json })),

  clearDayTotal: (date: LocalDate): Promise<void> =>
    readGone(apiV2Client.delete(pathTo`${diary}/day/${date}/total`)),

  /** Null returns to the type that follows from workouts and schedule. */
  setDayType: (date: LocalDate, dayType: DayType | null): Promise<void> => {
    const path = pathTo`${diary}/day/${date}/type`
    // Both cases share one path: a type is put there, and null deletes what was chosen instead of
    // sending a null dayType.
    return dayType
      ? readVoid(apiV2Client.put(path, { json: { dayType } }))
      : readGone(apiV2Client.delete(path))
  },

  // The path has no date, as the mode belongs to the whole diary. That is why useSetLogMode
  // changes all cached days of the diary.
  setLogMode: (logMode: DiaryDay['logMode']): Promise<void> =>
    readVoid(apiV2Client.put(pathTo`${diary}/log-mode`, { json: { logMode } })),
})

/**
 * Needs the scope of one's own diary for its ownFoods path. Only the most used foods are read from
 * below the diary's path.
 */
export const ownFoodsApi = ({ paths: { diary, ownFoods } }: Pick<OwnDiaryScope, 'paths'>) => ({
  listTopUsedFoods: (limit: number): Promise<TopUsedFood[]> =>
    readFoods(
      apiV2Client.get(pathTo`${diary}/top-used`, { searchParams: { limit } }),
      toTopUsedFood,
    ),

  listFavoriteFoods: (): Promise<FavoriteFood[]> =>
    readFoods(apiV2Client.get(pathTo`${ownFoods}/favorites`), toFavoriteFood),

  addFavoriteFood: (foodId: string): Promise<void> =>
    readVoid(apiV2Client.post(pathTo`${ownFoods}/${foodId}/favorite`)),

  removeFavoriteFood: (foodId: string): Promise<void> =>
    readGone(apiV2Client.delete(pathTo`${ownFoods}/${foodId}/favorite`)),

  listCustomFoods: (): Promise<FoodItem[]> =>
    readFoods(apiV2Client.get(pathTo`${ownFoods}/custom`), toFoodItem),

  /** Resolves to the id of the new food. */
  createCustomFood: (json: CustomFoodInput): Promise<string> =>
    readJson(apiClient.post(pathTo`${ownFoods}/custom`, { json })),

  // Cached lists still contain the food afterwards; forgetFood takes it out of them.
  deleteCustomFood: (foodId: string): Promise<void> =>
    readGone(apiV2Client.delete(pathTo`${ownFoods}/custom/${foodId}`)),
})
