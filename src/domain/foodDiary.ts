import { addDaysToDate, formatLocalDate, parseLocalDate, type LocalDate } from '@/core/dates'

import type { DayType, DecidedDayType } from './dayType'
import type { FoodItem, QuantityUnit } from './food'
import { labelOptions } from './labels'
import {
  scaleEaten,
  scaleMacros,
  sumMacros,
  type Eaten,
  type Macros,
  type MacroTargets,
  type MacroTargetsUpdate,
} from './nutrition'

export const MealType = { Breakfast: 1, Lunch: 2, Dinner: 3, Snack: 4 } as const
export type MealType = (typeof MealType)[keyof typeof MealType]

/** Entries contain the meal's name, but requests its id. */
export type MealName = keyof typeof MealType

export const MEAL_TYPE_LABELS: Readonly<Record<MealType, string>> = {
  1: 'Завтрак',
  2: 'Обед',
  3: 'Ужин',
  4: 'Перекус',
}

export const MEAL_TYPE_WIRE_NAMES: Readonly<Record<MealType, MealName>> = {
  1: 'Breakfast',
  2: 'Lunch',
  3: 'Dinner',
  4: 'Snack',
}

export const MEAL_TYPE_OPTIONS = labelOptions(MEAL_TYPE_LABELS)

/** The calories of a day that isn't recorded food by food. The client may add nutrients. */
export interface DayTotal {
  calories: number
  protein: number | null
  fat: number | null
  carbs: number | null
}

interface EntryDetails extends Pick<Eaten, 'macrosPer100'> {
  id: string
  foodName: string
  foodBrand: string | null
  amountUnit: QuantityUnit
  sourceLayer: string
  mealType: MealName
  consumedAt: string
  /** Null for entries that the client wrote. */
  createdByTrainerId: string | null
}

/** An entry as the service sends it. */
export interface DiaryEntryAnswer extends EntryDetails, Eaten {
  catalogItemId: string
}

/** Food in a diary, with the values of the whole amount. */
export interface DiaryEntry extends EntryDetails, Macros {
  foodId: string
  /** In grams or millilitres, by the entry's unit. */
  amountGrams: number
  /** Shown before the service has answered: the entry's real id isn't known, so it can't be changed yet. */
  isForeseen?: boolean
}

/** Single values may be missing. */
export type DayTarget = { [Name in keyof Macros]: number | null }

export interface DiaryDay<Entry = DiaryEntry> extends DecidedDayType {
  date: LocalDate
  totals: Macros
  target: DayTarget | null
  restTarget: Macros | null
  /** Null where training days have no target of their own. */
  trainingTarget: Macros | null
  /** Recorded food by food, or as one number a day. */
  logMode: 'detailed' | 'simple'
  /** What the totals come from. */
  intakeSource: 'entries' | 'total'
  dayTotal: DayTotal | null
  entries: Entry[]
}

export interface NewDiaryEntry {
  foodId: string
  amountGrams: number
  amountUnit: QuantityUnit
  mealTypeId: MealType
  consumedAt: string
}

/** Whether the day shows one total instead of its entries, which may exist all the same. */
export const isOneTotal = ({ intakeSource, logMode }: DiaryDay): boolean =>
  intakeSource === 'total' || logMode === 'simple'

const toDiaryEntry = ({
  catalogItemId,
  amount,
  macros,
  ...details
}: DiaryEntryAnswer): DiaryEntry => ({
  ...details,
  ...macros,
  foodId: catalogItemId,
  amountGrams: amount,
})

type ToldOfDay = 'date' | 'totals' | 'entries'

type Optional<Details> = { [Name in keyof Details]?: Details[Name] | null }

/** A day as the service sends it. */
export type DiaryDayAnswer = Pick<DiaryDay<DiaryEntryAnswer>, ToldOfDay> &
  Optional<Omit<DiaryDay, ToldOfDay>>

export const toDiaryDay = (answer: DiaryDayAnswer): DiaryDay => ({
  date: answer.date,
  totals: answer.totals,
  target: answer.target ?? null,
  dayType: answer.dayType ?? 'rest',
  dayTypeSource: answer.dayTypeSource ?? 'default',
  restTarget: answer.restTarget ?? null,
  trainingTarget: answer.trainingTarget ?? null,
  logMode: answer.logMode ?? 'detailed',
  intakeSource: answer.intakeSource ?? 'entries',
  dayTotal: answer.dayTotal ?? null,
  entries: answer.entries.map(toDiaryEntry),
})

const withEntries = (day: DiaryDay, entries: DiaryEntry[]): DiaryDay => ({
  ...day,
  entries,
  totals: day.intakeSource === 'total' ? day.totals : sumMacros(entries),
})

function replaceEntry(
  day: DiaryDay,
  entryId: string,
  replace: (entry: DiaryEntry) => DiaryEntry[],
): DiaryDay {
  if (!day.entries.some(({ id }) => id === entryId)) return day
  const entries = day.entries.flatMap((entry) => (entry.id === entryId ? replace(entry) : [entry]))
  return withEntries(day, entries)
}

/** Keeps the entries in the order in which they were eaten. */
export const addEntryToDay = (day: DiaryDay, entry: DiaryEntry): DiaryDay =>
  withEntries(
    day,
    [...day.entries, entry].sort((a, b) => Date.parse(a.consumedAt) - Date.parse(b.consumedAt)),
  )

export const removeEntryFromDay = (day: DiaryDay, entryId: string): DiaryDay =>
  replaceEntry(day, entryId, () => [])

export const moveEntryInDay = (day: DiaryDay, entryId: string, mealTypeId: MealType): DiaryDay =>
  replaceEntry(day, entryId, (entry) => [{ ...entry, mealType: MEAL_TYPE_WIRE_NAMES[mealTypeId] }])

export const scaleEntry = (entry: DiaryEntry, amount: number): Macros =>
  scaleEaten({ ...entry, amount: entry.amountGrams, macros: entry }, amount)

export const rescaleEntryInDay = (day: DiaryDay, entryId: string, amount: number): DiaryDay =>
  replaceEntry(day, entryId, (entry) => [
    { ...entry, amountGrams: amount, ...scaleEntry(entry, amount) },
  ])

/** What an entry says about its food. It keeps these values when the food is corrected later. */
export const describeEaten = (food: FoodItem, amountGrams: number) => ({
  foodId: food.id,
  foodName: food.name,
  foodBrand: food.brand,
  amountGrams,
  amountUnit: food.quantityUnit,
  sourceLayer: food.sourceLayer,
  ...scaleMacros(food, amountGrams / 100),
  macrosPer100: scaleMacros(food, 1),
})

export const replaceFoodInDay = (day: DiaryDay, entryId: string, food: FoodItem): DiaryDay =>
  replaceEntry(day, entryId, (entry) => [{ ...entry, ...describeEaten(food, entry.amountGrams) }])

export const MAX_DIARY_DAYS_AHEAD = 7

/**
 * The time of a new entry: now for today, noon for other days. An entry begun before midnight stays on its
 * day.
 */
export function consumedAtForDate(date: LocalDate, now = new Date()): string {
  if (date === formatLocalDate(now)) return now.toISOString()
  const noon = parseLocalDate(date)
  noon.setHours(12)
  return noon.toISOString()
}

/** Null removes the total, and the entries count again. */
export function setTotalOfDay(day: DiaryDay, total: DayTotal | null): DiaryDay {
  if (!total) return withEntries({ ...day, dayTotal: null, intakeSource: 'entries' }, day.entries)
  const { calories, protein, fat, carbs } = total
  const totals = { calories, protein: protein ?? 0, fat: fat ?? 0, carbs: carbs ?? 0 }
  return { ...day, dayTotal: total, intakeSource: 'total', totals }
}

/** Training days may have targets of their own. */
export const findTarget = ({
  dayType,
  restTarget,
  trainingTarget,
}: Pick<DiaryDay, 'dayType' | 'restTarget' | 'trainingTarget'>): MacroTargets | null =>
  (dayType === 'training' && trainingTarget) || restTarget

const withTarget = (day: DiaryDay): DiaryDay => ({ ...day, target: findTarget(day) })

/** A day type chosen by hand overrides workouts and schedule. */
export const setTypeOfDay = (day: DiaryDay, dayType: DayType): DiaryDay =>
  withTarget({ ...day, dayType, dayTypeSource: 'manual' })

export const setTargetsOfDay = (
  day: DiaryDay,
  { trainingDayMacros, ...restTarget }: MacroTargetsUpdate,
): DiaryDay => withTarget({ ...day, restTarget, trainingTarget: trainingDayMacros })

const isRealDate = (value: unknown): value is LocalDate =>
  typeof value === 'string' &&
  /^\d{4}-\d{2}-\d{2}$/.test(value) &&
  formatLocalDate(parseLocalDate(value)) === value

/** Corrects the date in the page's address, which people can edit: an invalid one becomes today. */
export function clampDiaryDate(
  value: unknown,
  today: LocalDate,
  maxDate = addDaysToDate(today, MAX_DIARY_DAYS_AHEAD),
): LocalDate {
  if (!isRealDate(value)) return today
  return value > maxDate ? maxDate : value
}
