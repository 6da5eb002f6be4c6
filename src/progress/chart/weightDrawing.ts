/*
 * Computes the pixel positions of a weight chart from a list of weighings. The range comes first,
 * since the vertical scale, the grid lines and both curves depend on it; the averages and the
 * labelled dates are then merged into one list of points. The lines and the area are built from
 * those points, and findNearest searches the same points for a mouse position.
 */
import type { BodyWeightEntry } from '@/domain/progress'

import { computeChartTicks, toOneDecimal } from './ticks'

export const WEIGHT_CHART_HEIGHT = 220
const WEIGHT_AVERAGE_WINDOW = 7

const MIN_WIDTH = 200
const MARGIN = { top: 24, right: 24, bottom: 32, left: 48 }
const LABEL_SPACING = 64
/**
 * 164 pixels, which puts BASELINE at 188.
 */
const PLOT_HEIGHT = WEIGHT_CHART_HEIGHT - MARGIN.top - MARGIN.bottom

export const PLOT_TOP = MARGIN.top
export const PLOT_LEFT = MARGIN.left
export const BASELINE = MARGIN.top + PLOT_HEIGHT

interface Point {
  x: number
  y: number
}

export interface WeightPoint extends Point {
  entry: BodyWeightEntry
  /** Of this weighing and the six before it. */
  average?: number
  /** Has its date below the chart. */
  isLabelled: boolean
}

const joinPoints = (points: Point[]): string =>
  points.map(({ x, y }, index) => `${index === 0 ? 'M' : 'L'}${x},${y}`).join(' ')

/** One for the seventh weighing and each one after it. */
function findAverages(weights: number[]): number[] {
  let sum = 0
  // flatMap drops the empty arrays, so the result is six shorter than the input: ten weighings
  // give four averages, and the first of them belongs to weighing 6. drawWeights shifts the index
  // back by six when it reads them.
  return weights.flatMap((weight, index) => {
    sum += weight - (weights[index - WEIGHT_AVERAGE_WINDOW] ?? 0)
    const isFull = index >= WEIGHT_AVERAGE_WINDOW - 1
    return isFull ? toOneDecimal(sum / WEIGHT_AVERAGE_WINDOW) : []
  })
}

/** As many dates as have room, the first and the last one among them. */
function findLabelled(count: number, plotWidth: number): Set<number> {
  // For a plot of 328 pixels and 20 weighings there are floor(5.125) + 1 = 6 labels and a gap of
  // 3.8, which rounds to the indexes 0, 4, 8, 11, 15 and 19. A single weighing gets the label 0,
  // with a gap of 0 instead of a division by zero.
  const labels = Math.min(count, Math.max(2, Math.floor(plotWidth / LABEL_SPACING) + 1))
  const gap = labels > 1 ? (count - 1) / (labels - 1) : 0
  return new Set(Array.from({ length: labels }, (_, label) => Math.round(label * gap)))
}

function findRange(weights: number[]): [low: number, high: number] {
  const [low, high] = [Math.min(...weights), Math.max(...weights)]
  // A quarter of the span is added on both sides, so 80 to 84 becomes 79 to 85. Equal weights get
  // 2 instead, because yOf divides by high - low.
  const room = low === high ? 2 : (high - low) / 4
  return [low - room, high + room]
}

/** Where everything of the chart lies, in pixels; weighings stand side by side, whatever the days. */
export function drawWeights(entries: BodyWeightEntry[], room: number, showAverage: boolean) {
  const width = Math.max(room, MIN_WIDTH)
  const plotWidth = width - MARGIN.left - MARGIN.right
  const weights = entries.map(({ weight }) => weight)
  const [low, high] = findRange(weights)
  const gap = entries.length > 1 ? plotWidth / (entries.length - 1) : 0
  // A single weighing stands in the middle of the plot, since there is no distance to spread it
  // over.
  const start = entries.length > 1 ? MARGIN.left : MARGIN.left + plotWidth / 2
  // Pixels grow downwards, so the share is inverted: low lands on BASELINE and high on PLOT_TOP.
  const yOf = (weight: number): number =>
    MARGIN.top + PLOT_HEIGHT * (1 - (weight - low) / (high - low))

  // Left empty, this makes each point's average undefined, as it is for the first six weighings
  // anyway.
  const averages = showAverage ? findAverages(weights) : []
  const labelled = findLabelled(entries.length, plotWidth)
  const points = entries.map((entry, index): WeightPoint => ({
    x: start + index * gap,
    y: yOf(entry.weight),
    entry,
    average: averages[index - WEIGHT_AVERAGE_WINDOW + 1],
    isLabelled: labelled.has(index),
  }))

  const line = joinPoints(points)
  // Averages use the same vertical scale as the weights. With exactly seven weighings there is one
  // average: hasAverage is true, but averageLine stays empty because a line needs two points.
  const averagePoints = points.flatMap(({ x, average }) =>
    average === undefined ? [] : { x, y: yOf(average) },
  )
  const [first, last] = [points.at(0), points.at(-1)]
  return {
    width,
    plotRight: width - MARGIN.right,
    ticks: computeChartTicks(low, high).map((value) => ({ value, y: yOf(value) })),
    points,
    line,
    area:
      first && last && points.length > 1
        ? `${line} L${last.x},${BASELINE} L${first.x},${BASELINE} Z`
        : '',
    hasAverage: averagePoints.length > 0,
    averageLine: averagePoints.length > 1 ? joinPoints(averagePoints) : '',
  }
}

/** The weighing that stands nearest to the mouse. */
export function findNearest(points: WeightPoint[], x: number): number {
  // Of two equally near weighings the earlier is found, and an empty list gives -1.
  const distances = points.map((point) => Math.abs(point.x - x))
  return distances.indexOf(Math.min(...distances))
}
