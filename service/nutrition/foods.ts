import type { CatalogItem } from '@/domain/food'

import { clients } from '../people'
import { table, type Row } from '../store'

export interface FoodRow extends Row, Omit<CatalogItem, 'catalogItemId'> {
  /** The only person who finds the food; null for shared foods. */
  ownerId: string | null
  /** The trainer whose clients find the food; null for the base and for own foods. */
  practiceId: string | null
}

export function describeFood(food: FoodRow): CatalogItem {
  const { id: catalogItemId, ownerId: _, practiceId: __, ...card } = food
  return { catalogItemId, ...card }
}

export const foods = table<FoodRow>('foods')

type Card = Pick<FoodRow, 'id' | 'brand' | 'macrosPer100' | 'servingAmount' | 'quantityUnit'>

/** Creates a shared food. `details` override the defaults. */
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

/** The person who searches, with the trainer whose published foods they find. */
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

/** The food if the trainer may correct it: any food that their clients can find. */
export function findFoodOfPractice(trainerId: string, id: string): FoodRow | undefined {
  const ownerId = foods.get(id)?.ownerId ?? trainerId
  const isOfPractice = ownerId === trainerId || clients.get(ownerId)?.trainerId === trainerId
  return isOfPractice ? findFood({ ownerId, practiceId: trainerId }, id) : undefined
}

export const ownFoods = (ownerId: string): FoodRow[] =>
  foods.filter((food) => food.ownerId === ownerId).toReversed()

/** Without leading zeros: readers report 12 or 13 digits for the same package. */
const significant = (barcode: string): string => barcode.replace(/^0+/, '')

export const isSameBarcode = (a: string, b: string): boolean => significant(a) === significant(b)

/** Prefers the person's own food, then the trainer's, then the base. */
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

/** Leaves out people's own foods. */
export const findPublished = ({ practiceId }: Pick<Eater, 'practiceId'>, barcode: string) =>
  findByBarcode({ ownerId: '', practiceId }, barcode)

export const favoriteId = (ownerId: string, foodId: string): string => `${ownerId} ${foodId}`

export function removeFood(id: string): void {
  for (const favorite of favorites.filter(({ foodId }) => foodId === id)) {
    favorites.remove(favorite.id)
  }
  foods.remove(id)
}
