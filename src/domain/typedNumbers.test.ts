/*
 * Tables of typed texts pin down how `readNumber` converts units and when `isAmbiguous` doubts a
 * decimal point. Each row is its own test, and its values fill the title.
 */
import { expect, test } from 'vitest'

import { isAmbiguous, readNumber, type Unit } from './typedNumbers'

// "6 8" stays unreadable because a space is dropped only before exactly three digits, as in "20
// 000"; the 8 is then taken for a unit and matches none.
test.each<[string, Unit | undefined, number | null | undefined]>([
  ['62,5', 'кг', 62.5],
  ['62.', 'кг', 62],
  [' 80 кг ', 'кг', 80],
  ['80кг.', 'кг', 80],
  ['20 000', 'м', 20_000],
  ['5 км', 'м', 5000],
  ['1,005 км', 'м', 1005],
  ['150 гр.', 'г', 150],
  ['1,5 кг', 'г', 1500],
  ['0,5 л', 'мл', 500],
  ['200 г', 'мл', undefined],
  ['12 повторений', 'раз', 12],
  ['−5', 'кг', -5],
  ['90', 'сек', 90],
  ['2:30', 'сек', 150],
  ['2 мин', 'сек', 120],
  ['1м 30с', 'сек', 90],
  ['1,5 мин', 'сек', 90],
  ['2:30', 'мин', 2.5],
  ['90 сек', 'мин', 1.5],
  ['', 'кг', null],
  ['6-8', 'раз', undefined],
  ['6 8', 'раз', undefined],
  ['1,5,5', 'кг', undefined],
  ['2:30', 'кг', undefined],
  ['2:75', 'сек', undefined],
  ['80 кг', 'раз', undefined],
  ['80 кг', undefined, undefined],
  ['много', 'кг', undefined],
  ['1e3', 'кг', undefined],
])('"%s" for "%s" is %s', (typed, unit, expected) => {
  // `toBe` keeps null (empty field) and undefined (unreadable) apart.
  expect(readNumber(typed, unit)).toBe(expected)
})

test.each<[string, Unit | undefined, boolean]>([
  ['1.700', undefined, true],
  ['12.000 шагов', 'шагов', true],
  ['1.700.000', 'м', true],
  ['2,5', 'мл', true],
  ['2,5 л', 'мл', false],
  ['1,5 мин', 'сек', false],
  ['2:30', 'сек', false],
  ['12 000', 'шагов', false],
  ['10 повт.', 'раз', false],
  ['', undefined, false],
])('whether "%s" is ambiguous as a whole number for "%s": %s', (typed, unit, expected) => {
  // "2,5 л" is clear for "мл" since "1 л" reads as 1000, not 1.
  expect(isAmbiguous(typed, unit)).toBe(expected)
})
