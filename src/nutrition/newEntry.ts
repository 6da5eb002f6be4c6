import type { LocalDate } from '@/core/dates'
import { ExplainedError } from '@/core/errors'
import { isSame } from '@/core/isSame'
import { createOnce } from '@/core/lostAnswers'
import type { FoodItem } from '@/domain/food'
import {
  addEntryToDay,
  consumedAtForDate,
  describeEaten,
  MEAL_TYPE_WIRE_NAMES,
  removeEntryFromDay,
  type DiaryDay,
  type DiaryEntry,
  type MealType,
} from '@/domain/foodDiary'

import { foodDiaryApi } from './foodDiaryApi'
import { isOwnDiary, type DiaryScope } from './scope'

export interface FoodToAdd {
  food: FoodItem
  /** Grams or millilitres. */
  amount: number
  mealType: MealType
  /** The day of the diary. */
  date: LocalDate
  /** Missing when no time was chosen. */
  consumedAt?: string
}

interface Addition extends FoodToAdd {
  scope: DiaryScope
  /** The day's cached entries. */
  known: readonly DiaryEntry[]
}

/** The sent entry, by which it is found after a lost answer. */
interface Attempt {
  addition: Addition
  entry: DiaryEntry
  /**
   * The entry's id, set once it was found: a correction then changes the values by which it was recognised.
   */
  foundId?: string
}

const foreseeEntry = ({ food, amount, mealType, date, consumedAt }: FoodToAdd): DiaryEntry => ({
  id: crypto.randomUUID(),
  isForeseen: true,
  ...describeEaten(food, amount),
  mealType: MEAL_TYPE_WIRE_NAMES[mealType],
  consumedAt: consumedAt ?? consumedAtForDate(date),
  createdByTrainerId: null,
})

/**
 * Food, meal and amount are compared, too, since entries for other days than today all get the time 12:00.
 * The service may store time and amount less exactly.
 */
const isAlike = (one: DiaryEntry, other: DiaryEntry): boolean =>
  one.foodId === other.foodId &&
  one.mealType === other.mealType &&
  Math.abs(one.amountGrams - other.amountGrams) < 0.1 &&
  Math.abs(Date.parse(one.consumedAt) - Date.parse(other.consumedAt)) < 1000

/** Finds the sent entry among those of its day; `known` are those from before it. */
function findSent(
  entries: readonly DiaryEntry[],
  sent: DiaryEntry,
  known: readonly DiaryEntry[],
): DiaryEntry | undefined {
  const knownIds = known.map(({ id }) => id)
  const twins = known.filter((entry) => entry.isForeseen && isAlike(entry, sent))
  return entries.filter((entry) => isAlike(entry, sent) && !knownIds.includes(entry.id))[
    twins.length
  ]
}

/** Adds the entry to its day until an answer contains it, since it may be changed or deleted then. */
export function showEntry(
  entry: DiaryEntry,
  { date, known }: Pick<Addition, 'date' | 'known'>,
): (day: DiaryDay) => DiaryDay {
  let isRead = false
  return (day) => {
    if (isRead || day.date !== date) return day
    const others = removeEntryFromDay(day, entry.id)
    const stored = others.entries.filter(({ isForeseen }) => !isForeseen)
    isRead = findSent(stored, entry, known) !== undefined
    return isRead ? day : addEntryToDay(others, entry)
  }
}

/** Corrects the stored entry, since the form may have been changed between the first try and this one. */
async function correct(
  entry: DiaryEntry,
  { scope, food, amount, mealType, consumedAt }: Addition,
  { addition: former }: Attempt,
): Promise<void> {
  const isInMeal = entry.mealType === MEAL_TYPE_WIRE_NAMES[mealType]
  if (!isOwnDiary(scope) && !(isInMeal && consumedAt === former.consumedAt)) {
    throw new ExplainedError(
      'Эта запись уже есть в дневнике. Её приём пищи и время может изменить только клиент.',
    )
  }
  const api = foodDiaryApi(scope)
  if (!isSame(food, former.food)) await api.setDiaryEntryFood(entry.id, food.id)
  if (entry.amountGrams !== amount) await api.setDiaryEntryAmount(entry.id, amount)
  if (!isInMeal) await api.setDiaryEntryMealType(entry.id, mealType)
}

let formCount = 0

/** Call this when a form is opened: all tries until the next call are for the same entry. */
export function beginEntry(): void {
  formCount += 1
}

/** Resolves to the entry for the cached day. After a lost answer, the next try finds and corrects it. */
export const addEntryOnce = createOnce<Addition, Attempt, DiaryEntry>({
  toKey: ({ scope }) => `${scope.paths.diary} ${formCount}`,
  remember: (addition) => ({ addition, entry: foreseeEntry(addition) }),
  async send({ scope, food, amount, mealType }, { entry }) {
    await foodDiaryApi(scope).addDiaryEntry({
      foodId: food.id,
      amountGrams: amount,
      amountUnit: food.quantityUnit,
      mealTypeId: mealType,
      consumedAt: entry.consumedAt,
    })
    return entry
  },
  async find(addition, attempt) {
    const { scope, date, known } = attempt.addition
    const { entries } = await foodDiaryApi(scope).getDiaryDay(date)
    const entry =
      entries.find(({ id }) => id === attempt.foundId) ?? findSent(entries, attempt.entry, known)
    if (!entry) return undefined
    attempt.foundId = entry.id
    await correct(entry, addition, attempt)
    const { id, consumedAt } = entry
    return { ...foreseeEntry(addition), id, consumedAt, isForeseen: false }
  },
})
