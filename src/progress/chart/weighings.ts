import type { BodyWeightEntry } from '@/domain/progress'

import { spreadIndexes } from './dateLabels'
import type { ChartContent } from './drawing'
import { computeChartTicks, labelTicks } from './ticks'

const WEIGHT_AVERAGE_WINDOW = 7

/** Of each weighing and the six before it; not rounded, or years of them would make a ragged line. */
function findAverages(weights: readonly number[]): (number | undefined)[] {
  let sum = 0
  return weights.map((weight, index) => {
    sum += weight - (weights[index - WEIGHT_AVERAGE_WINDOW] ?? 0)
    const isFull = index >= WEIGHT_AVERAGE_WINDOW - 1
    return isFull ? sum / WEIGHT_AVERAGE_WINDOW : undefined
  })
}

/** The range of a chart that shows kilograms, with some room around them. */
export function findWeightRange(
  weights: readonly number[],
  roomForOne: number,
): [low: number, high: number] {
  const [low, high] = [Math.min(...weights), Math.max(...weights)]
  const room = low === high ? roomForOne : (high - low) / 4
  return [Math.max(0, low - room), high + room]
}

export function chartWeighings(
  entries: readonly BodyWeightEntry[],
  showAverage: boolean,
): ChartContent {
  const weights = entries.map(({ weight }) => weight)
  const range = findWeightRange(weights, 2)
  return {
    points: entries.map(({ recordedDate, weight }) => ({ date: recordedDate, value: weight })),
    range,
    ticks: labelTicks(computeChartTicks(...range)),
    averages: showAverage ? findAverages(weights) : [],
    findDated: (plotWidth, room) => spreadIndexes(entries.length, plotWidth, room),
  }
}
