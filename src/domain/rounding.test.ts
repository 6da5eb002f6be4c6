/*
 * Holds `writeRounded` to the digits of `formatTenths`, once a decimal comma is turned into a
 * point and "-0.0" into "0.0".
 */
import { expect, test } from 'vitest'

import { formatTenths } from '@/core/format'

import { writeRounded } from './rounding'

test.each([0.15, -0.15, 0.25, 8.35, 1.05, 70, 0.04, -0.04, 1e-9, 0.1 + 0.05, 12.349999])(
  '%d is rounded the same way with a point and with a comma',
  (value) => {
    const expected = formatTenths(value)
      .replace(',', '.')
      .replace(/^-0\.0$/, '0.0')
    expect(writeRounded(value)).toBe(expected)
  },
)
