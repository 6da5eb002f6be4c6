import type { DayType } from '@/domain/dayType'
import { resolveFoodName } from '@/domain/food'
import type { DayTotal, DiaryDay, DiaryEntryAnswer } from '@/domain/foodDiary'
import { scaleEaten, scaleMacros, sumMacros, type Macros } from '@/domain/nutrition'

import { table, type Row } from '../store'
import type { FoodRow } from './foods'

/** A day of a person's food diary. Its id is made by `dayId`. */
export interface DayRow extends Row {
  ownerId: string
  /** The local date of the first entry. It stays when the person changes the time zone. */
  date: string
  entries: DiaryEntryAnswer[]
  /** If set, it replaces the sum of the entries. */
  total: DayTotal | null
  /** Training or rest day as chosen by the person; null if the program decides. */
  dayType: DayType | null
}

export const diaryDays = table<DayRow>('diaryDays')

/** How people record food, by their ids. Without a row, the mode is "detailed". */
export const diarySettings = table<Row & Pick<DiaryDay, 'logMode'>>('diarySettings')

const dayId = (ownerId: string, date: string): string => `${ownerId} ${date}`

export const diaryDay = (ownerId: string, date: string): DayRow =>
  diaryDays.get(dayId(ownerId, date)) ?? {
    id: dayId(ownerId, date),
    ownerId,
    date,
    entries: [],
    total: null,
    dayType: null,
  }

export const isFilled = ({ entries, total }: DayRow): boolean =>
  entries.length > 0 || total !== null

/** Days with records, oldest first, without future days, which contain planned food. */
export const filledDaysOf = (ownerId: string, today: string): DayRow[] =>
  diaryDays
    .filter((day) => day.ownerId === ownerId && day.date <= today && isFilled(day))
    .sort((a, b) => (a.date < b.date ? -1 : 1))

export function eatenOn({ entries, total }: Pick<DayRow, 'entries' | 'total'>): Macros {
  if (!total) return sumMacros(entries.map(({ macros }) => macros))
  const { calories, protein, fat, carbs } = total
  return { calories, protein: protein ?? 0, fat: fat ?? 0, carbs: carbs ?? 0 }
}

/** An entry's own copy of the food's values, so that later corrections don't change it. */
export const snapshotOf = (food: FoodRow, amount: number) => ({
  catalogItemId: food.id,
  foodName: resolveFoodName(food.names),
  foodBrand: food.brand,
  amount,
  amountUnit: food.quantityUnit,
  sourceLayer: food.sourceLayer,
  macros: scaleMacros(food.macrosPer100, amount / 100),
  macrosPer100: food.macrosPer100,
})

export const rescale = (entry: DiaryEntryAnswer, amount: number): DiaryEntryAnswer => ({
  ...entry,
  amount,
  macros: scaleEaten(entry, amount),
})

interface FoodUse {
  foodId: string
  usageCount: number
  lastUsedAt: string
}

/** With fewer entries in the diary, no frequent foods are listed. */
const FEWEST_ENTRIES = 5

/** Foods by number of uses, in descending order. */
export function usesOf(ownerId: string, today: string): FoodUse[] {
  const entries = filledDaysOf(ownerId, today).flatMap(({ entries }) => entries)
  if (entries.length < FEWEST_ENTRIES) return []
  const uses = new Map<string, FoodUse>()
  for (const { catalogItemId: foodId, consumedAt } of entries) {
    const { usageCount = 0, lastUsedAt = '' } = uses.get(foodId) ?? {}
    uses.set(foodId, {
      foodId,
      usageCount: usageCount + 1,
      lastUsedAt: consumedAt > lastUsedAt ? consumedAt : lastUsedAt,
    })
  }
  return [...uses.values()].sort(
    (a, b) => b.usageCount - a.usageCount || b.lastUsedAt.localeCompare(a.lastUsedAt),
  )
}
