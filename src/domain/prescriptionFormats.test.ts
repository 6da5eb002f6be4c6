/*
 * Checks the texts shown for durations, rests, ranges, distances and set labels, mainly at the
 * limits where the unit or the form changes.
 */
import { expect, test } from 'vitest'

import {
  formatDistance,
  formatDuration,
  formatHeartRateRange,
  formatRepsRange,
  formatRest,
  formatValueRange,
  getSetLabel,
} from './prescriptionFormats'

// Fractions are cut off, not rounded, so 59.9 stays below a minute. In 3605 the zero minutes are
// left out, and the 5 seconds get a leading zero because hours precede them.
test.each([
  [null, '—'],
  [-1, '—'],
  [Number.NaN, '—'],
  [0, '0с'],
  [0.9, '0с'],
  [5, '5с'],
  [59.9, '59с'],
  [60, '1мин'],
  [65, '1мин 05с'],
  [1200, '20мин'],
  [3600, '1ч'],
  [3605, '1ч 05с'],
  [3661, '1ч 1мин 01с'],
])('a duration of %s s reads "%s"', (seconds, text) => {
  expect(formatDuration(seconds)).toBe(text)
})

test.each([
  [null, ''],
  [0, ''],
  [45, '45с'],
  [60, '1 мин'],
  [90, '1м 30с'],
  [120, '2 мин'],
])('a rest of %s s reads "%s"', (seconds, text) => {
  expect(formatRest(seconds)).toBe(text)
})

// Only repetitions merge equal ends into one number. A reversed range stays as given, and 0 counts
// as a given end.
test.each([
  [null, null, '--', '—', '—'],
  [8, null, '8', '8', '8 уд/мин'],
  [null, 12, '12', '12', '12 уд/мин'],
  [10, 10, '10', '10-10', '10-10 уд/мин'],
  [12, 8, '12-8', '12-8', '12-8 уд/мин'],
  [0, 5, '0-5', '0-5', '0-5 уд/мин'],
])('from %s to %s: repetitions "%s", values "%s", heart rate "%s"', (min, max, ...texts) => {
  // The order must match the last three columns of the table.
  const formats = [formatRepsRange, formatValueRange, formatHeartRateRange]
  expect(formats.map((format) => format(min, max))).toEqual(texts)
})

// The unit is chosen before rounding: 999.5 is below 1000, so it stays in metres and reads 1000.
test.each([
  [null, '—'],
  [-5, '—'],
  [0, '0 м'],
  [999.4, '999 м'],
  [999.5, '1000 м'],
  [1000, '1 км'],
  [1500, '1.5 км'],
  [12_000, '12 км'],
])('a distance of %s m reads "%s"', (meters, text) => {
  expect(formatDistance(meters)).toBe(text)
})

// The number counts earlier sets of the same technique, so a set of another kind in between
// doesn't restart it.
test.each([
  [
    [0, 1, 1],
    [null, 'D1', 'D2'],
  ],
  [
    [2, 2, 2, 2],
    ['A', 'M1', 'M2', 'M3'],
  ],
  [
    [1, null, 1],
    ['D1', null, 'D2'],
  ],
  [
    [2, 0, 2],
    ['A', null, 'M1'],
  ],
] as const)('sets of the techniques %j are labelled %j', (techniques, labels) => {
  const sets = techniques.map((intensityTechniqueId) => ({ intensityTechniqueId }))
  expect(sets.map((_, index) => getSetLabel(sets, index))).toEqual(labels)
})
