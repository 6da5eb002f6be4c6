/*
 * Fills the diary of a sample person day by day, from at most 56 days ago up to today. For each
 * date `seedDiary` asks `isWrittenDown` whether the person recorded it, lets `eat` compose the
 * whole day and stores it only if `isOpen` finds nothing but seeded entries there. That check
 * compares the stored entries with newly composed ones, so `eat` has to give the same result for
 * the same day in every run. Depending on the habits, a day is stored as entries or as the total
 * from `addUp`.
 */
import { getLocalTimeZone, parseDateTime, toZoned } from '@internationalized/date'

import type { DayTotal, DiaryEntryAnswer, MealName } from '@/domain/foodDiary'
import { sumMacros } from '@/domain/nutrition'

import { addDays, weekdayOf } from '../../dates'
import { idFor } from '../../ids'
import { clients } from '../../people'
import { characterOf, clientId, personId, wasThere, type Person } from '../../seeds/person'
import { createRandom } from '../../seeds/random'
import { diaryDay, diaryDays, diarySettings, rescale, snapshotOf, type DayRow } from '../diary'
import { foods } from '../foods'
import { diaries, type Habits } from './habits'
import { balanced, type Menu } from './menus'

const HISTORY_DAYS = 56
/** Until this many days ago, people who now enter daily totals recorded each food. */
const TOTAL_DAYS = 35
const MINUTE = 60_000

/**
 * Breakfast has to stay first: `isOpen` relies on a stored breakfast being the beginning of the
 * full day.
 */
const MEALS: [mealType: MealName, hour: number, dishes: keyof Menu][] = [
  ['Breakfast', 8, 'breakfasts'],
  ['Lunch', 13, 'lunches'],
  ['Snack', 16.5, 'snacks'],
  ['Dinner', 19.5, 'dinners'],
]

interface Eater {
  person: Person
  habits: Habits
  /** The instant of midnight on a date. */
  midnightOf: (date: string) => number
}

function describeEater(person: Person, today: string): Eater | undefined {
  const habits = diaries[characterOf(person.key)]
  if (!habits) return undefined
  const noon = parseDateTime(`${today}T12:00`)
  // The offset is in milliseconds and is taken at noon, away from the usual hours of clock
  // changes. At UTC+3, midnight becomes 21:00 UTC of the previous day.
  const { offset } = toZoned(noon, person.timeZone ?? getLocalTimeZone())
  return { person, habits, midnightOf: (date) => Date.parse(`${date}T00:00:00Z`) - offset }
}

/** A whole day's food, in the order of the meals. */
function eat({ person, habits, midnightOf }: Eater, daysAgo: number, date: string) {
  // Keyed by the days since joining: joined 40 days ago and eating 10 days ago gives 30.
  const random = createRandom(`meals ${person.key} ${person.joined - daysAgo}`)
  const { menu = balanced, week } = habits
  const trainerId = clients.get(clientId(person.key))?.trainerId ?? null
  const planned = MEALS.flatMap(([mealType, hour, dishes]) => {
    // Drawn once per meal, so all its foods share one time. A snack at 16.5 is minute 990, give or
    // take 35.
    const at = midnightOf(date) + (hour * 60 + random.integer(-35, 35)) * MINUTE
    const createdByTrainerId = mealType === 'Snack' && random.chance(0.06) ? trainerId : null
    return random.pick(menu[dishes]).flatMap(({ foodId, amount }) => {
      const food = foods.get(foodId)
      const consumedAt = new Date(at).toISOString()
      // A food missing from the table is left out, and the scaling below makes up for its
      // calories.
      return food ? [{ ...snapshotOf(food, amount), mealType, consumedAt, createdByTrainerId }] : []
    })
  })
  const { calories } = sumMacros(planned.map(({ macros }) => macros))
  const share = (week?.[weekdayOf(date)] ?? 1) * (1 + random.noise(0.04))
  // Brings the day to the person's target. With 2000 wanted and 1600 planned the scale is 1.25, so
  // a portion of 150 becomes 187.5 and is rounded to 190.
  const scale = ((person.calories ?? 2000) * share) / calories
  return planned.map((entry, index): DiaryEntryAnswer => {
    const amount = Math.max(5, Math.round((entry.amount * scale) / 5) * 5)
    return rescale({ id: idFor('eaten', person.key, date, index), ...entry }, amount)
  })
}

function addUp(entries: DiaryEntryAnswer[], { total }: Habits): DayTotal {
  const sum = sumMacros(entries.map(({ macros }) => macros))
  const calories = Math.round(sum.calories / 10) * 10
  // Null marks nutrients that the person does not enter, as opposed to zero grams.
  if (total === 'calories') return { calories, protein: null, fat: null, carbs: null }
  const [protein, fat, carbs] = [sum.protein, sum.fat, sum.carbs].map(Math.round)
  return { calories, protein: protein ?? 0, fat: fat ?? 0, carbs: carbs ?? 0 }
}

function isWrittenDown({ person, habits }: Eater, daysAgo: number, date: string): boolean {
  // The default gap matches no day, since none is both at most -1 and at least 0. A gap of [12, 4]
  // leaves out days 12 to 4, both included.
  const { diligence, gap: [from, to] = [-1, 0], week } = habits
  const random = createRandom(`diary ${person.key} ${person.joined - daysAgo}`)
  const isInGap = daysAgo <= from && daysAgo >= to
  return (
    random.chance(diligence) &&
    !isInGap &&
    week?.[weekdayOf(date)] !== 0 &&
    wasThere(person, daysAgo)
  )
}

/** Whether seeds may fill the day: it has no record yet, or only seeded entries. */
function isOpen({ id }: DayRow, entries: DiaryEntryAnswer[]): boolean {
  const known = diaryDays.get(id)
  if (!known) return true
  // A day that holds only today's breakfast can be completed later, as it equals the start of the
  // full day. A record without entries, such as a daily total, counts as taken.
  const beginning = entries.slice(0, known.entries.length)
  return beginning.length > 0 && JSON.stringify(beginning) === JSON.stringify(known.entries)
}

/** Leaves today empty, except for some people's breakfast. */
export function seedDiary(person: Person, today: string, since = ''): void {
  const eater = describeEater(person, today)
  if (!eater) return
  const { habits } = eater
  const id = personId(person)
  // An empty `since` means a full seeding; a later top-up does not write the settings again.
  if (!since && habits.total) diarySettings.put({ id, logMode: 'simple' })
  for (let daysAgo = Math.min(person.joined, HISTORY_DAYS); daysAgo >= 0; daysAgo--) {
    const date = addDays(today, -daysAgo)
    // Dates in the form YYYY-MM-DD sort as text, and no date is less than an empty `since`.
    if (date < since || !isWrittenDown(eater, daysAgo, date)) continue
    if (daysAgo === 0 && !habits.isEarly) continue
    // The whole day is composed even if only breakfast is kept, because the scale depends on all
    // the meals.
    const entries = eat(eater, daysAgo, date)
    const known = diaryDay(id, date)
    if (!isOpen(known, entries)) continue
    const isTotal = habits.total && daysAgo <= TOTAL_DAYS
    const breakfast = entries.filter(({ mealType }) => mealType === 'Breakfast')
    diaryDays.put({
      ...known,
      entries: isTotal ? [] : daysAgo === 0 ? breakfast : entries,
      total: isTotal ? addUp(entries, habits) : null,
    })
  }
}
