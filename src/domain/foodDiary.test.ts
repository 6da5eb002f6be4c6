/*
 * Checks how a diary picks its date, times new entries, recalculates a day after edits and decides
 * the day's type. The tests of edits share one day built by `toDiaryDay`, which works because the
 * edit functions return new days and leave the given one unchanged.
 */
import { expect, test } from 'vitest'

import { formatLocalDate } from '@/core/dates'

import { decideDayType } from './dayType'
import {
  clampDiaryDate,
  consumedAtForDate,
  moveEntryInDay,
  removeEntryFromDay,
  rescaleEntryInDay,
  setTotalOfDay,
  toDiaryDay,
} from './foodDiary'
import { oatsEaten } from './foodDiary.fixture'

const today = '2027-03-10'

// 30 February has the right pattern but rolls over into March, so it doesn't survive being
// formatted again. Dates more than seven days ahead stop at the 17th; the past has no limit.
test.each([
  [undefined, today],
  [['2027-03-01', '2027-03-02'], today],
  ['2027-02-30', today],
  ['2027-3-1', today],
  ['2027-03-19', '2027-03-17'],
  ['2027-03-17', '2027-03-17'],
  ['2019-12-31', '2019-12-31'],
])('an address that asks for %s shows %s', (asked, shown) => {
  expect(clampDiaryDate(asked, today)).toBe(shown)
})

test('food is eaten now, and at noon of any other day', () => {
  const now = new Date(2027, 2, 10, 23, 59)
  expect(consumedAtForDate(today, now)).toBe(now.toISOString())
  // By now it is the 11th, so the 10th counts as another day and gets noon, local time.
  const afterMidnight = new Date(2027, 2, 11, 0, 1)
  expect(consumedAtForDate(today, afterMidnight)).toBe(new Date(2027, 2, 10, 12).toISOString())
  expect(formatLocalDate(new Date(consumedAtForDate(today, afterMidnight)))).toBe(today)
})

/**
 * At 3.5 kcal a gram the entries hold 525 and 175 kcal, together 700.
 */
const day = toDiaryDay({
  date: today,
  totals: { calories: 700, protein: 0.2, fat: 0.4, carbs: 0 },
  entries: [oatsEaten('first', 150), oatsEaten('second', 50)],
})

test('a day that tells little has rest, no target, and counts its foods', () => {
  expect(day).toMatchObject({
    target: null,
    dayType: 'rest',
    dayTypeSource: 'default',
    logMode: 'detailed',
    intakeSource: 'entries',
  })
})

test('the sums of a day follow its entries', () => {
  // 200 g give 700 kcal, and the untouched 175 make 875.
  const rescaled = rescaleEntryInDay(day, 'first', 200)
  expect(rescaled.totals).toEqual({ calories: 875, protein: 0.23, fat: 0.47, carbs: 0 })
  expect(rescaled.entries[0]).toMatchObject({ amountGrams: 200, calories: 700 })
  expect(removeEntryFromDay(day, 'first').totals.calories).toBe(175)
  const moved = moveEntryInDay(day, 'second', 3)
  expect(moved.entries.map(({ mealType }) => mealType)).toEqual(['Breakfast', 'Dinner'])
  // An unknown id returns the very same object, not a copy.
  expect(removeEntryFromDay(day, 'gone')).toBe(day)
  // A total replaces the sums: missing nutrients count as 0, removing an entry doesn't alter it,
  // and null brings the sums of the entries back.
  const asTotal = setTotalOfDay(day, { calories: 1800, protein: 90, fat: null, carbs: null })
  const totals = { calories: 1800, protein: 90, fat: 0, carbs: 0 }
  expect(removeEntryFromDay(asTotal, 'first').totals).toEqual(totals)
  expect(setTotalOfDay(asTotal, null)).toEqual(day)
})

test('a pinch of something grows to a portion with all that is in it', () => {
  const macrosPer100 = { calories: 47, protein: 0.4, fat: 0.4, carbs: 9.8 }
  // In 1 g protein and fat are rounded to 0, so scaling these values could never restore them. The
  // result has to come from the values per 100 g: 47 × 1.5 = 70.5.
  const macros = { calories: 0.47, protein: 0, fat: 0, carbs: 0.1 }
  const apple = { ...oatsEaten('apple', 1), macros, macrosPer100 }
  const eaten = toDiaryDay({ date: today, totals: macros, entries: [apple] })
  const { totals } = rescaleEntryInDay(eaten, 'apple', 150)
  expect(totals).toEqual({ calories: 70.5, protein: 0.6, fat: 0.6, carbs: 14.7 })
})

const onMondays = { scheduleModeId: 1, trainingDays: [{ dayOfWeek: 1 }] } as const
const twiceAWeek = { scheduleModeId: 2, trainingDays: [{ dayOfWeek: null }] } as const
const known = { chosen: null, hasWorkout: false, program: onMondays, weekday: 1 }

// The first row offers a workout and a matching weekday as well, to show that the manual choice
// outranks both.
test.each([
  ['what was chosen by hand', { ...known, chosen: 'rest', hasWorkout: true }, 'rest', 'manual'],
  ['a workout that was recorded', { ...known, hasWorkout: true }, 'training', 'workout'],
  ['a weekday of the program', known, 'training', 'schedule'],
  ['another weekday', { ...known, weekday: 2 }, 'rest', 'default'],
  ['a program without weekdays', { ...known, program: twiceAWeek }, 'rest', 'default'],
  ['no program', { ...known, program: null }, 'rest', 'default'],
] as const)('%s decides the type of a day', (_, facts, dayType, dayTypeSource) => {
  expect(decideDayType(facts)).toEqual({ dayType, dayTypeSource })
})
