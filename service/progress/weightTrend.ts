/*
 * Calculates weight figures from a list of weighings and today's date, without reading any table.
 * weightTrend splits the signed result of weeklyWeightChange into a direction and an amount, while
 * weightMovingAverage works on its own. Null means that there are too few weighings.
 */
import type { BodyWeightEntry, WeightMovingAverage, WeightTrend } from '@/domain/progress'

import { addDays, daysBetween } from '../dates'

type Weighings = Pick<BodyWeightEntry, 'recordedDate' | 'weight'>[]

const TREND_DAYS = 28
const SHORTEST_SPAN_DAYS = 6

export const STABLE_KG_PER_WEEK = 0.05

/**
 * An empty list gives NaN, so callers rule it out first.
 */
const average = (values: number[]): number =>
  values.reduce((sum, value) => sum + value, 0) / values.length

/**
 * The weekly change in kilograms, by linear regression over the last four weeks. Null if the weighings,
 * ordered oldest first, cover less than a week.
 */
export function weeklyWeightChange(weighings: Weighings, today: string): number | null {
  const recent = weighings
    .filter(({ recordedDate }) => recordedDate > addDays(today, -TREND_DAYS))
    .map(({ recordedDate, weight }) => ({ day: daysBetween(today, recordedDate), weight }))
  const [first, last] = [recent.at(0), recent.at(-1)]
  if (!first || !last || last.day - first.day < SHORTEST_SPAN_DAYS) return null

  const middleDay = average(recent.map(({ day }) => day))
  const middleWeight = average(recent.map(({ weight }) => weight))
  const covariance = average(
    recent.map(({ day, weight }) => (day - middleDay) * (weight - middleWeight)),
  )
  // Can't be 0, because the check above ensures at least two different days.
  const variance = average(recent.map(({ day }) => (day - middleDay) ** 2))
  // The slope is per day: 0.02 kg becomes 14, then 0.14 kg per week.
  return Math.round((covariance / variance) * 700) / 100
}

export function weightTrend(weighings: Weighings, today: string): WeightTrend | null {
  const change = weeklyWeightChange(weighings, today)
  if (change === null) return null
  // No change counts as losing here, but is reported as stable below. After rounding, 0.04 is
  // stable and 0.05 is not.
  const direction = change > 0 ? 'gaining' : 'losing'
  return {
    direction: Math.abs(change) < STABLE_KG_PER_WEEK ? 'stable' : direction,
    kgPerWeek: Math.abs(change),
  }
}

export function weightMovingAverage(
  weighings: Weighings,
  today: string,
): WeightMovingAverage | null {
  const lastWeek = weighings.filter(({ recordedDate }) => recordedDate > addDays(today, -7))
  if (lastWeek.length === 0) return null
  return { averageWeight: Math.round(average(lastWeek.map(({ weight }) => weight)) * 10) / 10 }
}
