/*
 * Checks product codes for digits, length and check digit, and the clean-up of typed ones.
 */
import { expect, test } from 'vitest'

import { isValidGtin, normalizeGtin } from './gtin'

// Nine digits fail by length alone, before the check digit is computed.
test.each([
  ['4601234567893', true],
  ['4601234567890', false],
  ['036000291452', true],
  ['036000291453', false],
  ['96385074', true],
  ['14601234567890', true],
  ['abcdefgh', false],
  ['123456789', false],
])('%s is the code of a product: %s', (text, isValid) => {
  expect(isValidGtin(text)).toBe(isValid)
})

test('a code may be typed in groups', () => {
  expect(normalizeGtin('4 601234-567893')).toBe('4601234567893')
})
