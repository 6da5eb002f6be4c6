/*
 * Pins down the arithmetic of the macro calculation and the sentences built from it: limits,
 * deviation, shares, automatic calories and scaling. Tests start from `begin`, change the live
 * object and compare its values afterwards. The expected numbers rest on 4 kcal per gram of
 * protein and carbs and 9 per gram of fat.
 */
import { expect, test } from 'vitest'

import type { TypedMacros } from '@/domain/macroTargets'

import { describeDeviation, listMacroHints } from './targets/describeMacros'
import { useMacroCalculation } from './useMacroCalculation'

/**
 * The order is the same in `toMacros` and `read`; swapping two numbers would go unnoticed by the
 * types.
 */
type Targets = [
  calories: number | null,
  protein: number | null,
  fat: number | null,
  carbs: number | null,
]

const toMacros = ([calories, protein, fat, carbs]: Targets) => ({ calories, protein, fat, carbs })

function begin(...targets: Targets) {
  const macro = useMacroCalculation()
  macro.reset(toMacros(targets))
  return macro
}

const read = ({ calories, protein, fat, carbs }: TypedMacros): Targets => [
  calories,
  protein,
  fat,
  carbs,
]

const KETO = { label: 'Кето', protein: 25, fat: 70, carbs: 5 }
/**
 * The base for the expected messages, so that a row names only the fields that have one.
 */
const NONE = { calories: undefined, protein: undefined, fat: undefined, carbs: undefined }

// A field has an error or a warning, not both: 900 g of carbs exceed 600 as well as 800, yet only
// the maximum is reported. An empty field has neither, while 0 calories are an error.
test.each<[Targets, errors: object, warnings: object]>([
  [[0, 0, 30, 0], { calories: 'Минимум 1000' }, {}],
  [
    [1100, 350, 20, 900],
    { carbs: 'Максимум 800' },
    {
      calories: 'Нетипично низкое (< 1200)',
      protein: 'Нетипично высокое (> 300)',
      fat: 'Нетипично низкое (< 30)',
    },
  ],
  [
    [6500, 401, 251, 601],
    { calories: 'Максимум 6000', protein: 'Максимум 400', fat: 'Максимум 250' },
    { carbs: 'Нетипично высокое (> 600)' },
  ],
  [[null, null, null, null], {}, {}],
])('%j are checked field by field', (targets, errors, warnings) => {
  const macro = begin(...targets)
  expect(macro.errors).toEqual({ ...NONE, ...errors })
  expect(macro.warnings).toEqual({ ...NONE, ...warnings })
  expect(macro.hasHardErrors).toBe(Object.keys(errors).length > 0)
})

// The fourth row sits on the border: 600 + 630 + 870 = 2100 is exactly 5% above 2000 and still a
// success. The last has fractions: 601.2 + 630.9 + 576 = 1808.1, which is 9.6% below and a
// warning.
test.each<[Targets, text: string, colour: string]>([
  [[2000, 150, 70, 200], 'БЖУ = 2030 ккал из 2000 (+30 ккал, +1.5%)', 'success'],
  [[2000, 150, 70, 250], 'БЖУ = 2230 ккал из 2000 (+230 ккал, +11.5%)', 'error'],
  [[2000, 150, 70, 0], 'БЖУ = 1230 ккал из 2000 (-770 ккал, -38.5%)', 'error'],
  [[2000, 150, 70, 217.5], 'БЖУ = 2100 ккал из 2000 (+100 ккал, +5.0%)', 'success'],
  [[2000, 150.3, 70.1, 144], 'БЖУ = 1808.1 ккал из 2000 (-191.9 ккал, -9.6%)', 'warning'],
])('%j are off by what they say', (targets, text, colour) => {
  const macro = begin(...targets)
  expect([describeDeviation(macro), macro.deviationColor]).toEqual([text, colour])
})

// Shares refer to the calories of the macros and add up to 100. In the second row each macro has
// 400 kcal, or 33.3%, and carbs take the rest: 100 - 33 - 33 = 34. Without any macros the shares
// are 0, not NaN.
test.each<[Targets, shares: number[]]>([
  [
    [2000, 150, 70, 200],
    [30, 31, 39],
  ],
  [
    [2000, 100, 400 / 9, 100],
    [33, 33, 34],
  ],
  [
    [0, 0, 0, 0],
    [0, 0, 0],
  ],
])('%j share the calories as %j', (targets, shares) => {
  const { pctProtein, pctFat, pctCarbs } = begin(...targets)
  expect([pctProtein, pctFat, pctCarbs]).toEqual(shares)
})

test('Carbs fill up the calories as long as there is room', () => {
  const macro = begin(2000, 150, 70, null)
  macro.fillCarbs()
  // 2000 - 600 - 630 leaves 770 kcal, or 192.5 g, rounded up to 193.
  expect(macro.carbs).toBe(193)
  macro.fat = 200
  // Protein and 200 g of fat already need 2400 kcal, so filling must leave the carbs as they were.
  expect(macro.canFillCarbs).toBe(false)
  macro.fillCarbs()
  expect(macro.carbs).toBe(193)
})

test('Automatic calories follow the macros, whatever changes these', () => {
  const macro = begin(2000, 100, 50, 200)
  macro.autoCalories = true
  expect(macro.calories).toBe(1650)
  macro.protein = 110.5
  expect(macro.calories).toBe(1692)
  macro.applyPreset(KETO)
  // The preset divides the 1692 kcal from before: 25% is 105.75 g of protein, 70% is 131.6 g of
  // fat, 5% is 21.15 g of carbs. Rounded to whole grams these make 424 + 1188 + 84 = 1696, which
  // the calories then follow.
  expect(read(macro)).toEqual([1696, 106, 132, 21])
  macro.autoCalories = false
  macro.protein = null
  // Once automatic calories are off, the last sum stays although protein is emptied.
  expect(read(macro)).toEqual([1696, null, 132, 21])
})

// Macros scale with the calories and are rounded to tenths: 2300 / 2000 = 1.15 turns 150.5 into
// 173.1. A result below zero stops at 0, and an empty field stays empty. Starting from 0 calories
// there is no proportion, so nothing changes.
test.each<[Targets, delta: number, after: Targets]>([
  [[2000, 150.5, 70, 200], 300, [2300, 173.1, 80.5, 230]],
  [[150, 10, 5, 10], -200, [0, 0, 0, 0]],
  [[2000, 150, null, 0], -100, [1900, 142.5, null, 0]],
  [[0, 150, 70, 200], 100, [0, 150, 70, 200]],
])('%j take %d kcal in proportion', (targets, delta, after) => {
  const macro = begin(...targets)
  macro.adjustCalories(delta)
  expect(read(macro)).toEqual(after)
})

test('Two sets never change together', () => {
  const first = begin(2000, 150, 70, 200)
  const second = useMacroCalculation()
  // `reset` must copy the values out of the first set; holding on to the object would let the
  // changes below reach it.
  second.reset(first)
  second.protein = 180
  second.autoCalories = true
  expect([read(first), first.autoCalories]).toEqual([[2000, 150, 70, 200], false])
})

// The first row has 300 g of protein, exactly at its limit and therefore without a hint. In the
// second, empty carbs count as 0, which leaves 1230 of 2000 kcal. The third matches its calories
// exactly, so only the low fat and the shares are mentioned.
test.each<[Targets, hints: string[]]>([
  [
    [5500, 300, 250, 512.5],
    ['Калории: нетипично высокое (> 5000)', 'Жиры: нетипично высокое (> 200)'],
  ],
  [[2000, 150, 70, null], ['Расхождение калорий и БЖУ больше 10% (-38.5%)']],
  [
    [2000, 60, 20, 395],
    [
      'Жиры: нетипично низкое (< 30)',
      'Доля белка низкая (12% < 15%)',
      'Доля жиров низкая (9% < 15%)',
      'Доля углеводов высокая (79% > 65%)',
    ],
  ],
])('%j are hinted at', (targets, hints) => {
  expect(listMacroHints(begin(...targets))).toEqual(hints)
})
