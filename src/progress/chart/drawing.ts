import { parseLocalDate, type LocalDate } from '@/core/dates'

import {
  areApart,
  findLabelRoom,
  spansYears,
  thinOut,
  writeDate,
  type DateLabel,
} from './dateLabels'
import type { Tick } from './ticks'

export interface ChartPoint {
  date: LocalDate
  /** Null without a measurement; the line skips such a day. */
  value: number | null
}

export interface ChartContent {
  points: readonly ChartPoint[]
  range: readonly [low: number, high: number]
  ticks: readonly Tick[]
  /** Values of a second, dashed line; undefined points are skipped. */
  averages?: readonly (number | undefined)[]
  /** Returns the indexes of points with a date label; `room` is the width of one label. */
  findDated: (plotWidth: number, room: number) => readonly number[]
  /** Places points by date instead of at equal distances. */
  isByDate?: boolean
}

/** Sizes in pixels. */
export interface ChartLayout {
  height: number
  minWidth: number
  top: number
  right: number
  bottom: number
  left: number
  textSize: number
}

export interface Spot {
  date: LocalDate
  x: number
  y?: number
}

export type Drawing = ReturnType<typeof drawChart>

const CHARACTER = 0.61
const DATE_ROOM = { short: 64, withYear: 96 }
const MARKER = 7
const MARKER_ROOM = 12

export const measureText = (text: string, size: number): number => text.length * size * CHARACTER

const spreadEvenly = (count: number): number[] =>
  Array.from({ length: count }, (_, index) => (count > 1 ? index / (count - 1) : 0.5))

/** Positions by date, from 0 for the first to 1 for the last one. */
export function spreadByDate(dates: readonly LocalDate[]): number[] {
  const times = dates.map((date) => parseLocalDate(date).getTime())
  const first = Math.min(...times)
  const span = Math.max(...times) - first
  return span > 0 ? times.map((time) => (time - first) / span) : spreadEvenly(dates.length)
}

export const joinPoints = (points: readonly { x: number | string; y: number | string }[]): string =>
  points.map(({ x, y }, index) => `${index === 0 ? 'M' : 'L'}${x},${y}`).join(' ')

/** The path of the area below a line; empty for a single point. */
export function closeArea(
  points: readonly { x: number | string }[],
  line: string,
  bottom: number,
): string {
  const [first, last] = [points.at(0), points.at(-1)]
  if (!first || !last || points.length < 2) return ''
  return `${line} L${last.x},${bottom} L${first.x},${bottom} Z`
}

/** Markers for points with enough distance; on crowded charts they would hide the line and are left out. */
function drawMarkers(spots: readonly { x: number; y: number }[]): string {
  const [first, last] = [spots.at(0), spots.at(-1)]
  if (!first || !last) return ''
  const isCrowded = last.x - first.x < (spots.length - 1) * MARKER_ROOM
  return (isCrowded ? [] : thinOut(spots, () => MARKER_ROOM))
    .map(({ x, y }) => `M${x - MARKER / 2},${y - MARKER / 2}h${MARKER}v${MARKER}h-${MARKER}z`)
    .join('')
}

/** Calculates the positions of all parts of a chart in pixels. */
export function drawChart(content: ChartContent, layout: ChartLayout, room: number) {
  const { points, range, ticks, averages = [], findDated, isByDate } = content
  const width = Math.max(room, layout.minWidth)
  const [left, right] = [layout.left, width - layout.right]
  const [top, bottom] = [layout.top, layout.height - layout.bottom]
  const [low, high] = range
  const yOf = (value: number): number => top + (bottom - top) * (1 - (value - low) / (high - low))

  const dates = points.map(({ date }) => date)
  const shares = isByDate ? spreadByDate(dates) : spreadEvenly(points.length)
  const spots = points.map(({ date, value }, index): Spot => ({
    date,
    x: left + (shares[index] ?? 0) * (right - left),
    y: value === null ? undefined : yOf(value),
  }))
  const measured = spots.flatMap(({ x, y }) => (y === undefined ? [] : { x, y }))
  const averaged = spots.flatMap(({ x }, index) => {
    const average = averages[index]
    return average === undefined ? [] : { x, y: yOf(average) }
  })

  const withYear = spansYears(dates)
  /** Centres the label below its point, moved inwards at the chart's sides. */
  function labelDate({ date, x }: Spot): DateLabel {
    const text = writeDate(date, withYear)
    const textWidth = measureText(text, layout.textSize)
    const middle = Math.max(textWidth / 2, Math.min(width - textWidth / 2, x))
    return { text, x: middle, width: textWidth }
  }

  const line = joinPoints(measured)
  const dated = findDated(right - left, withYear ? DATE_ROOM.withYear : DATE_ROOM.short)
  return {
    width,
    plot: { left, right, top, bottom },
    // A rounded tick may lie outside of the range; drop it if its label would be outside too.
    ticks: ticks
      .map(({ value, label }) => ({ label, y: yOf(value) }))
      .filter(({ y }) => y > top - layout.textSize && y < bottom + layout.textSize / 2),
    spots,
    line,
    area: closeArea(measured, line, bottom),
    averageLine: averaged.length > 1 ? joinPoints(averaged) : '',
    markers: drawMarkers(measured),
    dates: thinOut(dated.flatMap((index) => spots[index] ?? []).map(labelDate), findLabelRoom),
    labelDate,
  }
}

/** The date labels; the label of the selected point replaces those that it would overlap. */
export function showDates({ dates, labelDate }: Drawing, spot?: Spot) {
  if (!spot) return dates.map((label) => ({ ...label, isRead: false }))
  const read = labelDate(spot)
  return [
    ...dates
      .filter((label) => areApart(label, read, findLabelRoom))
      .map((label) => ({ ...label, isRead: false })),
    { ...read, isRead: true },
  ]
}

/** The index of the point nearest to `x`; of two equally near ones, the earlier. */
export function findNearest(spots: readonly Spot[], x: number): number {
  const distances = spots.map((spot) => Math.abs(spot.x - x))
  return distances.indexOf(Math.min(...distances))
}
