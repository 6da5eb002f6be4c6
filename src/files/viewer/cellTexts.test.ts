/*
 * Checks the column letters and the pattern for numeric cells.
 */
import { expect, test } from 'vitest'

import { isNumericCell, toColumnLetters } from './cellTexts'

test('columns are lettered as in a spreadsheet', () => {
  // For 701, the remainder 25 gives the last Z, and 26 - 1 = 25 gives the first.
  const columns = [0, 25, 26, 27, 52, 701, 702]
  expect(columns.map(toColumnLetters).join(' ')).toBe('A Z AA AB BA ZZ AAA')
})

test('loads, sets and times are numbers, words and ratings are not', () => {
  const texts = [
    '3x10',
    '80 кг',
    ' 12,5 ',
    '3×8-10',
    '60 sec',
    '1.5 min',
    '1:30',
    '60%',
    'RPE 8',
    'кг',
  ]
  expect(texts.filter(isNumericCell)).toEqual(texts.slice(0, 6))
  // 41 digits exceed the pattern's 40 characters.
  expect(isNumericCell('1'.repeat(41))).toBe(false)
})
