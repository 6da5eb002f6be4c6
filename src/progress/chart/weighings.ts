/*
 * Turns weighings into the content that drawChart takes. One weights array feeds both the range
 * and the averages, so an average belongs to the point at the same index. Nothing is measured in
 * pixels yet: findDated gets the plot's width only when the chart is drawn.
 */
import type { BodyWeightEntry } from '@/domain/progress'

import { spreadIndexes } from './dateLabels'
import type { ChartContent } from './drawing'
import { computeChartTicks, labelTicks } from './ticks'

const WEIGHT_AVERAGE_WINDOW = 7

/** Moving averages of seven weighings. Not rounded, which would make the line of long periods ragged. */
function findAverages(weights: readonly number[]): (number | undefined)[] {
  let sum = 0
  return weights.map((weight, index) => {
    // Adds the new weight and takes off the one seven places back, so at index 7 weights[0] leaves
    // the sum. Up to index 6 nothing has to leave, hence the fallback to 0.
    sum += weight - (weights[index - WEIGHT_AVERAGE_WINDOW] ?? 0)
    const isFull = index >= WEIGHT_AVERAGE_WINDOW - 1
    return isFull ? sum / WEIGHT_AVERAGE_WINDOW : undefined
  })
}

/** The range of a weight chart in kilograms, with some padding. */
export function findWeightRange(
  weights: readonly number[],
  roomForOne: number,
): [low: number, high: number] {
  const [low, high] = [Math.min(...weights), Math.max(...weights)]
  // Equal weights would give a range of no height, by which the drawing would divide.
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
