import type { DayType } from '@/domain/dayType'
import { resolveFoodName } from '@/domain/food'
import type { DayTotal, DiaryDay, DiaryEntryAnswer } from '@/domain/foodDiary'
import { scaleEaten, scaleMacros, sumMacros, type Macros } from '@/domain/nutrition'

import { table, type Row } from '../store'
import type { FoodRow } from './foods'

/** A person's day, found by `dayId`. */
export interface DayRow extends Row {
  ownerId: string
  /** Fixed when the first thing of it was written, in the zone of then: travelling moves nothing. */
  date: string
  entries: DiaryEntryAnswer[]
  /** One number for the day; as long as it stands, the entries don't count. */
  total: DayTotal | null
  /** Chosen by hand. */
  dayType: DayType | null
}

export const diaryDays = table<DayRow>('diaryDays')

/** By the person's id; whoever has none writes down each food. */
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

/** Oldest first. What is planned for later days doesn't count before they come. */
export const filledDaysOf = (ownerId: string, today: string): DayRow[] =>
  diaryDays
    .filter((day) => day.ownerId === ownerId && day.date <= today && isFilled(day))
    .sort((a, b) => (a.date < b.date ? -1 : 1))

export function eatenOn({ entries, total }: Pick<DayRow, 'entries' | 'total'>): Macros {
  if (!total) return sumMacros(entries.map(({ macros }) => macros))
  const { calories, protein, fat, carbs } = total
  return { calories, protein: protein ?? 0, fat: fat ?? 0, carbs: carbs ?? 0 }
}

/** What an entry keeps of a food's card: corrections that come later leave it alone. */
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

/** Fewer entries tell nothing of what somebody eats often. */
const FEWEST_ENTRIES = 5

/** What a person eats most often comes first. */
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
