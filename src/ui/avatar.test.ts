/*
 * Pins the colour that each name is given and the initials made from one or two names.
 */
import { expect, test } from 'vitest'

import { formatInitials, getAvatarColor } from './avatar'

// 'abc' hashes to 96354, and 96354 % 12 = 6 picks the seventh colour.
test.each([
  ['', '#c96442'],
  ['abc', '#ec4899'],
  ['aaaaaaaaaa', '#6366f1'], // differs if the sum is truncated to 32 bits
])('colours the avatar of "%s"', (name, colour) => {
  expect(getAvatarColor(name)).toBe(colour)
})

test.each([
  [['Анна', 'Соколова'], 'АС'],
  [['анна мария', 'де ла Крус'], 'АД'],
  [['Анна', ''], 'А'],
  [[null, 'Соколова'], 'С'],
  [['  Анна  Соколова '], 'АС'],
  [['Анна'], 'А'],
  [['', ''], ''],
])('abbreviates %j', ([name, lastName], initials) => {
  expect(formatInitials(name, lastName)).toBe(initials)
})
