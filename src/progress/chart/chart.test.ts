/*
 * Checks the chart's calculations without a browser: ticks, coordinates, date labels, markers and
 * averages. Weights become entries on consecutive days, then chart content, then a drawing whose
 * paths and labels are compared. Most numbers follow from one layout at a width of 372, where the
 * plot spans x from 48 to 348 and y from 24 to 188.
 */
import { expect, test } from 'vitest'

import type { BodyWeightEntry } from '@/domain/progress'

import { pickIndexes } from './dateLabels'
import { drawChart, showDates, type ChartContent, type ChartLayout } from './drawing'
import { computeChartTicks, labelTicks } from './ticks'
import { chartWeighings } from './weighings'

const LAYOUT: ChartLayout = {
  height: 220,
  minWidth: 200,
  top: 24,
  right: 24,
  bottom: 32,
  left: 48,
  textSize: 12,
}

/**
 * Adds whole days of 86,400,000 ms in UTC, so neither the local time zone nor a clock change can
 * shift a date.
 */
const weigh = (weights: number[], begin = '2026-04-01'): BodyWeightEntry[] =>
  weights.map((weight, index) => {
    const recordedDate = new Date(Date.parse(begin) + index * 86_400_000).toISOString().slice(0, 10)
    return { id: recordedDate, weight, recordedDate, createdOnUtc: `${recordedDate}T05:00:00Z` }
  })

const draw = (...weights: number[]) => drawChart(chartWeighings(weigh(weights), true), LAYOUT, 372)

const flat = (count: number): number[] => Array.from({ length: count }, () => 70)

test.each([
  ['one weighing', [80], ['78.0', '79.0', '80.0', '81.0', '82.0']],
  ['one weight', [80, 80, 80], ['78.0', '79.0', '80.0', '81.0', '82.0']],
  ['a usual range', [78.2, 81.6], ['78.0', '79.0', '80.0', '81.0', '82.0']],
  ['a small range', [60, 61], ['60.0', '60.5', '61.0']],
])('%s has lines at %j', (_, weights, labels) => {
  expect(draw(...weights).ticks.map(({ label }) => label)).toEqual(labels)
})

test.each([
  ['is narrower than their decimals', 61.175, 61.325, [61.2, 61.3]],
  ['is no range at all', 61, 61, [61]],
])('no two lines have one label when the range %s', (_, low, high, ticks) => {
  // Ticks at one decimal must lie inside the narrow range, which leaves 61.2 and 61.3. A range of
  // no width keeps its single value instead of repeating it.
  expect(computeChartTicks(low, high)).toEqual(ticks)
})

test('a line lies at what its label says', () => {
  // The given ticks at 32 s steps would have labels that aren't whole minutes. They move to
  // multiples of 60, up to 120, so that 96 is still covered.
  const minutes = labelTicks([0, 32, 64, 96], (seconds) => `${seconds / 60} мин`, 60)
  expect(minutes).toEqual([
    { value: 0, label: '0 мин' },
    { value: 60, label: '1 мин' },
    { value: 120, label: '2 мин' },
  ])
})

test('one weighing stands in the middle, without a line or an area', () => {
  const { spots, line, area, markers } = draw(80)
  // The middle of 48 and 348 is 198, and that of 24 and 188 is 106; 80 is also the middle of the
  // ticks from 78 to 82.
  expect(spots[0]).toMatchObject({ x: 198, y: 106 })
  expect([line, area]).toEqual(['M198,106', ''])
  expect(markers).not.toBe('')
})

test('the area closes at the baseline', () => {
  // After the last point the path drops to the baseline at 188, runs back to x = 48 and closes.
  expect(draw(80, 81).area).toMatch(/^M48,\S+ L348,\S+ L348,188 L48,188 Z$/)
})

test.each([
  ['stand where there is room', 10, '2026-04-01', ['1 апр', '3 апр', '6 апр', '8 апр', '10 апр']],
  ['never touch', 8, '2026-04-11', ['11 апр', '13 апр', '15 апр', '18 апр']],
  [
    'name the year over more than one',
    730,
    '2024-04-02',
    ['2 апр 2024', '1 дек 2024', '1 авг 2025', '1 апр 2026'],
  ],
  [
    'name the year when the ends are the same day of two years',
    366,
    '2025-04-01',
    ['1 апр 2025', '1 авг 2025', '30 нояб 2025', '1 апр 2026'],
  ],
])('dates %s', (_, count, begin, dates) => {
  // The first day counts, so 730 days from 2 April 2024 end on 1 April 2026, and 366 days from 1
  // April 2025 end on the same date.
  const drawing = drawChart(chartWeighings(weigh(flat(count), begin), true), LAYOUT, 372)
  expect(drawing.dates.map(({ text }) => text)).toEqual(dates)
})

test('the date of the point that is read takes the place of its neighbours', () => {
  const drawing = draw(...flat(10))
  // The fifth point is 5 April. Its label pushes out 6 April, about 33 px away, while 3 April at
  // twice that distance stays. The read date comes last in the list.
  const shown = showDates(drawing, drawing.spots[4])
  expect(shown.map(({ text, isRead }) => (isRead ? `[${text}]` : text))).toEqual([
    '1 апр',
    '3 апр',
    '8 апр',
    '10 апр',
    '[5 апр]',
  ])
})

test('of many points each sixth part has a date, and the last one', () => {
  expect(pickIndexes(8)).toHaveLength(8)
  // Twelve points give a step of 2, which ends at 10, so the last index 11 is added. Eight points
  // all keep their dates.
  expect(pickIndexes(12)).toEqual([0, 2, 4, 6, 8, 10, 11])
})

test('markers stand where they have room, and a lone one always', () => {
  // Each marker's path ends in "z", so the pieces after splitting are one more than the markers.
  const countMarkers = (count: number): number => draw(...flat(count)).markers.split('z').length - 1
  // 26 points lie 300 / 25 = 12 px apart and keep their markers; 27 lie about 11.5 px apart and
  // lose all of them.
  expect([26, 27, 1].map(countMarkers)).toEqual([26, 0, 1])
})

test('of two measurements on the days after each other one has a marker', () => {
  // Placed by date, the 60 days share 300 px, so the last two points are 5 px apart and only one
  // can have a marker.
  const content: ChartContent = {
    points: ['2026-01-01', '2026-02-01', '2026-03-01', '2026-03-02'].map((date) => ({
      date,
      value: 80,
    })),
    range: [79, 81],
    ticks: [],
    findDated: () => [],
    isByDate: true,
  }
  const { markers, spots } = drawChart(content, LAYOUT, 372)
  // Four pieces mean three markers. The last point keeps its own, which begins 3.5 px to the left
  // of it.
  expect(markers.split('z')).toHaveLength(4)
  expect(markers).toContain(`M${(spots[3]?.x ?? 0) - 3.5},`)
})

test('the line passes by a day without a value', () => {
  const content: ChartContent = {
    points: [140, null, 150].map((value, index) => ({ date: `2026-04-0${index + 1}`, value })),
    range: [0, 200],
    ticks: [],
    findDated: () => [],
  }
  const { line, spots } = drawChart(content, LAYOUT, 372)
  // The path has two points only. The empty day keeps its x in the middle but has no y.
  expect(line).toMatch(/^M48,\S+ L348,\S+$/)
  expect(spots[1]).toMatchObject({ x: 198, y: undefined })
})

test.each([
  [6, 0, false],
  [7, 1, false],
  [8, 2, true],
])('%i weighings have %i averages; a line: %s', (count, averages, hasLine) => {
  const entries = weigh(Array.from({ length: count }, (_, index) => 70 + index / 2))
  const content = chartWeighings(entries, true)
  const shown = content.averages?.filter((average) => average !== undefined)
  // Weights rise by 0.5 from 70, so the first seven average 71.5 and the second to the eighth 72.
  expect(shown).toEqual([71.5, 72].slice(0, averages))
  // A single average is a point, so a line needs at least two, which takes eight weighings.
  expect(drawChart(content, LAYOUT, 372).averageLine !== '').toBe(hasLine)
  expect(chartWeighings(entries, false).averages).toEqual([])
})
