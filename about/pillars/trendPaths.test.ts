/*
 * Compares the chart's SVG paths with exact strings, so a change to the plot area, the scales or
 * the number format shows up here.
 */
import { expect, test } from 'vitest'

import { averageWeek, sparkPath, toAreaPath, toLinePath } from './trendPaths'

const WEIGHTS = [68.5, 68.3, 68.5, 68.3, 68.1, 68.1, 68.2, 68.2, 67.9, 68.0]
const LINE =
  'M 40.0 34.0 L 94.0 74.0 L 148.0 34.0 L 202.0 74.0 L 256.0 114.0 L 310.0 114.0 L 364.0 94.0 L 418.0 94.0 L 472.0 154.0 L 526.0 134.0'

test('weights are drawn as a line with the area below it', () => {
  expect(toLinePath(WEIGHTS)).toBe(LINE)
  expect(toAreaPath(WEIGHTS)).toBe(`${LINE} L 526.0 174.0 L 40.0 174.0 Z`)
})

// Ten days give four averages. The first belongs to index 6 and is drawn at x = 40 + 6 × 54 = 364.
test('the average begins with the seventh day and knows only the days shown', () => {
  expect(averageWeek(WEIGHTS.slice(0, 6))).toEqual({ maPoints: [], maStartIdx: -1 })
  expect(averageWeek(WEIGHTS.slice(0, 7)).maPoints).toHaveLength(1)
  const { maPoints, maStartIdx } = averageWeek(WEIGHTS)
  expect(toLinePath(maPoints, maStartIdx)).toBe(
    'M 364.0 76.9 L 418.0 85.4 L 472.0 96.9 L 526.0 111.1',
  )
})

// The values differ by only 0.3, so the least range of 0.4 applies: 36.1 lies a quarter up, at 22
// − 5 = 17.
test('a measurement that hardly changes is drawn flat', () => {
  expect(sparkPath([36, 36, 36.1, 36.2, 36, 36.1, 36.2, 36.3, 36.3])).toBe(
    'M 0.0 22.0 L 8.8 22.0 L 17.5 17.0 L 26.3 12.0 L 35.0 22.0 L 43.8 17.0 L 52.5 12.0 L 61.3 7.0 L 70.0 7.0',
  )
})
