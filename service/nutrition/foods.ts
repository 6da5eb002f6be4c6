import type { CatalogItem } from '@/domain/food'

import { clients } from '../people'
import { table, type Row } from '../store'

export interface FoodRow extends Row, Omit<CatalogItem, 'catalogItemId'> {
  /** The person whose own food it is; null for what others find too. */
  ownerId: string | null
  /** The trainer whose clients find it; null for the base that everybody has, and for own foods. */
  practiceId: string | null
}

export function describeFood(food: FoodRow): CatalogItem {
  const { id: catalogItemId, ownerId: _, practiceId: __, ...card } = food
  return { catalogItemId, ...card }
}

export const foods = table<FoodRow>('foods')

type Card = Pick<FoodRow, 'id' | 'brand' | 'macrosPer100' | 'servingAmount' | 'quantityUnit'>

/** A card for everybody, of which nothing special is known, unless the details say more. */
export function keepFood(name: string, card: Card, details: Partial<FoodRow> = {}): FoodRow {
  return foods.put({
    ownerId: null,
    practiceId: null,
    barcode: null,
    names: { ru: name, en: null, th: null },
    energyBasis: 'declared',
    declaredCalories: null,
    correctedOnUtc: null,
    sourceLayer: 'firstParty',
    confidence: 'good',
    attribution: null,
    ...card,
    ...details,
  })
}

export interface FavoriteRow extends Row {
  ownerId: string
  foodId: string
  favoritedOnUtc: string
}

export const favorites = table<FavoriteRow>('favoriteFoods')

/** Who looks for food: a person, who finds also what their trainer's practice has published. */
export interface Eater {
  ownerId: string
  practiceId: string
}

export const isVisible = (food: FoodRow, { ownerId, practiceId }: Eater): boolean =>
  food.ownerId === null
    ? food.practiceId === null || food.practiceId === practiceId
    : food.ownerId === ownerId

export function findFood(eater: Eater, id: string): FoodRow | undefined {
  const food = foods.get(id)
  return food && isVisible(food, eater) ? food : undefined
}

/** Trainers correct what any of their clients finds. */
export function findFoodOfPractice(trainerId: string, id: string): FoodRow | undefined {
  const ownerId = foods.get(id)?.ownerId ?? trainerId
  const isOfPractice = ownerId === trainerId || clients.get(ownerId)?.trainerId === trainerId
  return isOfPractice ? findFood({ ownerId, practiceId: trainerId }, id) : undefined
}

export const ownFoods = (ownerId: string): FoodRow[] =>
  foods.filter((food) => food.ownerId === ownerId).toReversed()

/** Readers disagree on leading zeros: the same package has 12 digits for one and 13 for another. */
const significant = (barcode: string): string => barcode.replace(/^0+/, '')

export const isSameBarcode = (a: string, b: string): boolean => significant(a) === significant(b)

/** One's own card comes before the practice's, and that before everybody's. */
export function findByBarcode(eater: Eater, barcode: string): FoodRow | undefined {
  const code = significant(barcode)
  const matches = foods.filter(
    (food) => food.barcode !== null && significant(food.barcode) === code && isVisible(food, eater),
  )
  return (
    matches.findLast(({ ownerId }) => ownerId !== null) ??
    matches.findLast(({ practiceId }) => practiceId !== null) ??
    matches[0]
  )
}

export const favoriteId = (ownerId: string, foodId: string): string => `${ownerId} ${foodId}`

export function removeFood(id: string): void {
  for (const favorite of favorites.filter(({ foodId }) => foodId === id)) {
    favorites.remove(favorite.id)
  }
  foods.remove(id)
}
