/*
 * Checks the lookups and option lists built on the enumerations: split names, equipment, weekdays,
 * sessions a week and schedule modes.
 */
import { expect, test } from 'vitest'

import {
  isBodyweightEquipment,
  labelOptions,
  SCHEDULE_MODE_OPTIONS,
  splitIdFromName,
  TIMES_PER_WEEK_OPTIONS,
  WEEKDAY_LABELS,
  WEEKDAY_OPTIONS,
} from './enumerations'

// Names match by exact case. "toString" exists on every plain object, so a lookup that accepted
// inherited keys would not give null.
test.each([
  ['Upper/Lower', 2],
  ['upper/lower', null],
  ['Всё тело', null],
  ['toString', null],
  ['', null],
  [null, null],
])('the split named %j has the id %j', (name, id) => {
  expect(splitIdFromName(name)).toBe(id)
})

test('only one kind of equipment is the own body', () => {
  expect([5, 15, 0, null, undefined].map(isBodyweightEquipment)).toEqual([
    true,
    false,
    false,
    false,
    false,
  ])
})

// Sunday is number 0 yet comes last in the options, so a position in that list is not a weekday
// number.
test('weeks begin on Monday, weekday numbers on Sunday', () => {
  expect(WEEKDAY_OPTIONS.map((option) => option.value)).toEqual([1, 2, 3, 4, 5, 6, 0])
  expect(WEEKDAY_OPTIONS.at(-1)?.label).toBe('Воскресенье')
  expect(WEEKDAY_LABELS[0]).toBe('Воскресенье')
})

test('sessions a week agree with their number', () => {
  expect(TIMES_PER_WEEK_OPTIONS.map((option) => option.label)).toEqual([
    '1 раз/нед.',
    '2 раза/нед.',
    '3 раза/нед.',
    '4 раза/нед.',
    '5 раз/нед.',
    '6 раз/нед.',
    '7 раз/нед.',
  ])
})

test('options of a label table ascend by id', () => {
  // Ids must be compared as numbers: as text, "10" would come before "2".
  expect(labelOptions({ 10: 'десять', 2: 'два' }).map((option) => option.id)).toEqual([2, 10])
  expect(SCHEDULE_MODE_OPTIONS[0]).toEqual({ id: 1, label: 'По дням недели' })
})
