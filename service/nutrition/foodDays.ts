import type { Macros, MacroTargets } from '@/domain/nutrition'

import { groupBy } from '../groupBy'
import { measureOf } from './days'
import { DayTypes } from './dayTypes'
import { diaryDays, eatenOn, filledDaysOf, isFilled, type DayRow } from './diary'
import { targetsOf, type TargetRow } from './targets'

/** A recorded day: with entries or only a total. */
export interface FoodDay {
  date: string
  eaten: Macros
  /** Grams; null if the person entered only the day's calories. */
  protein: number | null
  target: MacroTargets | null
}

/** Reads all diaries at once, for lists of clients. */
export const diariesByOwner = (): Map<string, DayRow[]> =>
  groupBy(diaryDays.rows.values(), ({ ownerId }) => ownerId)

/** The days of a diary, oldest first, including planned ones. */
export const describeFoodDays = (
  diary: readonly DayRow[],
  targets: readonly TargetRow[],
  dayTypes: DayTypes,
): FoodDay[] =>
  diary
    .filter(isFilled)
    .sort((a, b) => (a.date < b.date ? -1 : 1))
    .map((day) => {
      const eaten = eatenOn(day)
      const protein = day.total ? day.total.protein : eaten.protein
      return { date: day.date, eaten, protein, target: measureOf(day, targets, dayTypes).target }
    })

export const foodDaysOf = (clientId: string, today: string): FoodDay[] => {
  const diary = filledDaysOf(clientId, today)
  const [first] = diary
  if (!first) return []
  return describeFoodDays(
    diary,
    targetsOf(clientId),
    DayTypes.of(clientId, today, first.date, today),
  )
}
