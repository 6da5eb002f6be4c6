import type { Macros } from './nutrition'

export type QuantityUnit = 'g' | 'ml'

export const unitLabel = (unit: QuantityUnit): 'мл' | 'г' => (unit === 'ml' ? 'мл' : 'г')

/** What 100 g or ml hold. */
export interface FoodValues extends Macros {
  fiber: number | null
}

interface FoodCard {
  barcode: string | null
  brand: string | null
  /** Calories as the source states them, or worked out anew with the fibre counted. */
  energyBasis: 'declared' | 'recomputedWithFiber'
  /** The calories stated by the source, if `energyBasis` is "recomputedWithFiber". */
  declaredCalories: number | null
  /** When somebody last corrected the food's data by hand. */
  correctedOnUtc: string | null
  /** One serving, in the food's unit. */
  servingAmount: number | null
  /** Where the food comes from: an open database, or the service and its users. */
  sourceLayer: 'openFoodFacts' | 'firstParty'
  confidence: string
  /** What the values and the serving are measured in. */
  quantityUnit: QuantityUnit
  /** Names the source; must be shown with the food. */
  attribution: string | null
}

/** A food as the service sends it. */
export interface CatalogItem extends FoodCard {
  catalogItemId: string
  names: Record<'ru' | 'en' | 'th', string | null>
  macrosPer100: FoodValues
}

/** A food as screens show it, with its values per 100 g or ml. */
export interface FoodItem extends FoodCard, FoodValues {
  id: string
  name: string
}

interface Favorite {
  favoritedOnUtc: string
}

interface Usage {
  usageCount: number
  lastUsedAt: string
}

export type FavoriteFood = FoodItem & Favorite
export type TopUsedFood = FoodItem & Usage

/** A favourite as the service sends it, with the food as an object of its own. */
export type FavoriteAnswer = Favorite & { food: CatalogItem }
export type TopUsedAnswer = Usage & { food: CatalogItem }

export interface FoodSearchPage<Food = FoodItem> {
  items: Food[]
  /** The number of foods on all pages. */
  totalCount: number
}

export interface BarcodeLookupResult {
  /** Null if the product's name is known, but the catalogue has no food for the barcode. */
  foodId: string | null
  /** The barcode's digits when the product has no name. */
  name: string
  barcode: string
}

export interface CustomFoodInput extends FoodValues {
  name: string
  brand: string | null
  /** In grams or millilitres, by `quantityUnit`. */
  servingGrams: number | null
  quantityUnit: QuantityUnit
}

export function resolveFoodName({ ru, en, th }: CatalogItem['names']): string {
  const name = [ru, en, th].find((text) => text?.trim())
  return name?.trim() ?? 'Продукт без названия'
}

/** The fields that a food may lack. Forms send them back, and the service wants them named. */
const NO_DETAILS = {
  fiber: null,
  barcode: null,
  brand: null,
  declaredCalories: null,
  correctedOnUtc: null,
  servingAmount: null,
  attribution: null,
}

export const toFoodItem = ({
  catalogItemId,
  names,
  macrosPer100,
  ...card
}: CatalogItem): FoodItem => ({
  id: catalogItemId,
  name: resolveFoodName(names),
  ...NO_DETAILS,
  ...macrosPer100,
  ...card,
})

export const toFavoriteFood = ({ food, ...favorite }: FavoriteAnswer): FavoriteFood => ({
  ...toFoodItem(food),
  ...favorite,
})

export const toTopUsedFood = ({ food, ...usage }: TopUsedAnswer): TopUsedFood => ({
  ...toFoodItem(food),
  ...usage,
})
