/*
 * Regroups measurement sets, which each hold several body parts, into one series per body part,
 * and draws a series as a small line with an area below it. buildSeries puts the sets in order of
 * time before it splits them, so the first and last entries of a series can serve as its start and
 * its current value.
 */
import type { LocalDate } from '@/core/dates'
import { MEASUREMENT_LABELS, type MeasurementsEntry } from '@/domain/progress'
import { round } from '@/domain/rounding'

import { closeArea, joinPoints, spreadByDate } from '../chart/drawing'

export const SPARKLINE_WIDTH = 80
export const SPARKLINE_HEIGHT = 32
const SPARKLINE_INSET = 3

export interface MeasurementPoint {
  /** The id of the measurement set. */
  id: string
  date: LocalDate
  /** In centimetres. */
  value: number
}

/** The measurements of one body part over time. */
export interface MeasurementSeries {
  pointId: number
  label: string
  /** Oldest first, at least one. */
  entries: MeasurementPoint[]
  current: number
  /** The change since the first value, rounded as shown; null for a single value. */
  change: number | null
  from: LocalDate
  to: LocalDate
}

function describeSeries(
  pointId: number,
  entries: MeasurementPoint[],
): MeasurementSeries | undefined {
  const [first, last] = [entries.at(0), entries.at(-1)]
  // buildSeries turns this undefined into an empty array, which flatMap drops.
  if (!first || !last) return undefined
  return {
    pointId,
    label: MEASUREMENT_LABELS[pointId] ?? `#${pointId}`,
    entries,
    current: last.value,
    change: entries.length > 1 ? round(last.value - first.value, 1) : null,
    from: first.date,
    to: last.date,
  }
}

/** Of several sets of one day, the latest comes first in `measurements`. */
export function buildSeries(measurements: readonly MeasurementsEntry[]): MeasurementSeries[] {
  const points = new Map<number, MeasurementPoint[]>()
  // The sort is stable, so reversing first decides the order within a day: the latest set ends up
  // last and supplies the current value. Without the reversal, the day's earliest set would.
  const oldestFirst = measurements
    .toReversed()
    .toSorted((a, b) => a.recordedDate.localeCompare(b.recordedDate))
  for (const { id, recordedDate, entries } of oldestFirst) {
    for (const { measurementPointId, value } of entries) {
      const known = points.get(measurementPointId) ?? []
      points.set(measurementPointId, [...known, { id, date: recordedDate, value }])
    }
  }
  // Series are ordered by the number of the body part, not by when it was first measured.
  return [...points]
    .toSorted(([a], [b]) => a - b)
    .flatMap(([pointId, entries]) => describeSeries(pointId, entries) ?? [])
}

export function drawSparkline(entries: readonly MeasurementPoint[]) {
  const values = entries.map(({ value }) => value)
  const low = Math.min(...values)
  // Equal values would make the span 0; dividing by 1 instead puts them all on the baseline.
  const span = Math.max(...values) - low || 1
  const baseline = SPARKLINE_HEIGHT - SPARKLINE_INSET
  const shares = spreadByDate(entries.map(({ date }) => date))
  // x runs from 3 to 77 and y from 29 for the lowest value up to 3 for the highest. Of the values
  // 90, 91 and 92, the middle one gets 29 - 0.5 * 26 = 16.0. A single entry stands at x 40.0 and
  // has no area.
  const points = values.map((value, index) => ({
    x: (SPARKLINE_INSET + (shares[index] ?? 0) * (SPARKLINE_WIDTH - 2 * SPARKLINE_INSET)).toFixed(
      1,
    ),
    y: (baseline - ((value - low) / span) * (baseline - SPARKLINE_INSET)).toFixed(1),
  }))
  const line = joinPoints(points)
  return { line, area: closeArea(points, line, baseline) }
}
