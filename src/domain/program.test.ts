/*
 * Checks that split names must match exactly, case included, and that inherited keys such as
 * toString don't count.
 */
import { expect, test } from 'vitest'

import { splitIdFromName } from './program'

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
