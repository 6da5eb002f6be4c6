import { expect, test } from 'vitest'

import type { BodyWeightEntry } from '@/domain/progress'

import { computeChartTicks } from './ticks'
import { drawWeights } from './weightDrawing'

const weigh = (...weights: number[]): BodyWeightEntry[] =>
  weights.map((weight, index) => {
    const recordedDate = `2026-04-${String(index + 1).padStart(2, '0')}`
    return { id: recordedDate, weight, recordedDate, createdOnUtc: `${recordedDate}T05:00:00Z` }
  })

const draw = (...weights: number[]) => drawWeights(weigh(...weights), 372, true)

test.each([
  ['one weighing', [80], [78, 79, 80, 81, 82]],
  ['one weight', [80, 80, 80], [78, 79, 80, 81, 82]],
  ['a usual range', [78.2, 81.6], [78, 79, 80, 81, 82]],
  ['a small range', [60, 61], [60, 60.5, 61]],
])('%s has lines at %j', (_, weights, ticks) => {
  expect(draw(...weights).ticks.map(({ value }) => value)).toEqual(ticks)
})

test.each([
  ['is narrower than their decimals', 61.175, 61.325, [61.2, 61.3]],
  ['is no range at all', 61, 61, [61]],
])('no two lines have one label when the range %s', (_, low, high, ticks) => {
  expect(computeChartTicks(low, high)).toEqual(ticks)
})

test('one weighing stands in the middle, without a line or an area', () => {
  const { points, line, area } = draw(80)
  expect(points[0]).toMatchObject({ x: 198, y: 106, isLabelled: true })
  expect([line, area]).toEqual(['M198,106', ''])
})

test('the area closes at the baseline', () => {
  expect(draw(80, 81).area).toMatch(/^M48,\S+ L348,\S+ L348,188 L48,188 Z$/)
})

test('dates stand where there is room, from the first to the last', () => {
  const { points } = draw(...Array.from({ length: 10 }, () => 70))
  const labelled = points.flatMap(({ isLabelled }, index) => (isLabelled ? index : []))
  expect(labelled).toEqual([0, 2, 5, 7, 9])
})

test.each([
  [6, 0, false],
  [7, 1, false],
  [8, 2, true],
])('%i weighings have %i averages; a line: %s', (count, averages, hasLine) => {
  const weights = Array.from({ length: count }, (_, index) => 70 + index / 2)
  const drawing = drawWeights(weigh(...weights), 372, true)
  const shown = drawing.points.flatMap(({ average }) => average ?? [])
  expect(shown).toEqual([71.5, 72].slice(0, averages))
  expect([drawing.hasAverage, drawing.averageLine !== '']).toEqual([averages > 0, hasLine])
  expect(drawWeights(weigh(...weights), 372, false).hasAverage).toBe(false)
})
