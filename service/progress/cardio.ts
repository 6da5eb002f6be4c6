/*
 * Turns workout results into cardio progress: a point for each day, and the records drawn from
 * those points and from single sets.
 */
import type { CardioProgressPoint, CardioRecords } from '@/domain/exerciseProgress'

import type { ResultRow, StoredSet } from '../workouts/sessions'
import { byDate } from './exerciseDays'

const sum = (values: readonly number[]): number => values.reduce((total, value) => total + value, 0)
const durations = (sets: readonly StoredSet[]) => sets.map((set) => set.durationSeconds ?? 0)
const distances = (sets: readonly StoredSet[]) => sets.map((set) => set.distanceMeters ?? 0)

/**
 * Sets without a heart rate are left out and not counted as 0: 120, none and 141 give 130.5,
 * rounded to 131. Without any rates the result is null.
 */
function averageHeartRate(sets: readonly StoredSet[]): number | null {
  const rates = sets.flatMap(({ avgHr }) => avgHr ?? [])
  return rates.length > 0 ? Math.round(sum(rates) / rates.length) : null
}

/** One point for each day, oldest first. */
export const cardioPoints = (results: readonly ResultRow[]): CardioProgressPoint[] =>
  byDate(results).map(([weekStart, ofDay]) => {
    // Pools the sets of all results of the day, so two workouts on one day make one point.
    const sets = ofDay.flatMap(({ sets }) => sets)
    return {
      weekStart,
      totalDurationSeconds: sum(durations(sets)),
      totalDistanceMeters: sum(distances(sets)),
      avgHeartRate: averageHeartRate(sets),
    }
  })

export function cardioRecords(results: readonly ResultRow[]): CardioRecords {
  const points = cardioPoints(results)
  // Sorting is stable and the points start with the oldest, so the earliest day wins a tie.
  const longest = points.toSorted((a, b) => b.totalDurationSeconds - a.totalDurationSeconds)[0]
  const sets = results.flatMap(({ sets }) => sets)
  return {
    longestSessionDurationSeconds: longest?.totalDurationSeconds ?? 0,
    longestSessionDistanceMeters: Math.max(0, ...points.map((point) => point.totalDistanceMeters)),
    longestSetDurationSeconds: Math.max(0, ...durations(sets)),
    longestSetDistanceMeters: Math.max(0, ...distances(sets)),
    recordedOn: longest?.weekStart ?? null,
  }
}
