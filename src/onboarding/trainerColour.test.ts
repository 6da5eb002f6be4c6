import { expect, test } from 'vitest'

import { toAccentStyle } from './trainerColour'

test.each([
  ['#1f6b58', '#1f6b58'],
  ['tomato', '#ff6347'],
  ['rgb(31 107 88 / 40%)', undefined],
  ['transparent', undefined],
  ['var(--error)', undefined],
  ['red; background: url(//a.test)', undefined],
  ['', undefined],
  [null, undefined],
])('%s', (colour, accent) => {
  expect(toAccentStyle(colour)?.['--accent']).toBe(accent)
})
