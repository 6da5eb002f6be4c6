/*
 * Describes how each cardio metric is taken from a day's point and written as text.
 * `CARDIO_METRICS` maps a metric's name to its labels, its reader and its formats, so code that
 * shows a metric needs no case for each one.
 */
import type { CardioProgressPoint } from '@/domain/exerciseProgress'
import { writeRounded } from '@/domain/rounding'

/** Returns a text such as "45мин" or "1ч 2мин". */
export function formatCardioDuration(seconds: number): string {
  // Rounds to whole minutes before splitting off the hours, so "60мин" can't appear: 3590 seconds
  // become 60 minutes and then "1ч 0мин". 3720 seconds give 62 minutes, "1ч 2мин".
  const minutes = Math.round(seconds / 60)
  const hours = Math.floor(minutes / 60)
  return hours > 0 ? `${hours}ч ${minutes % 60}мин` : `${minutes}мин`
}

/** Returns a text such as "4.2 км". */
export const formatDistance = (meters: number): string => `${writeRounded(meters / 1000)} км`

interface CardioMetric {
  label: string
  caption: string
  /**
   * Null means that the point has no value for this metric.
   */
  find: (point: CardioProgressPoint) => number | null
  format: (value: number) => string
  /**
   * `unit` is measured like the values from `find`: 60 seconds make a minute, 100 metres make 0.1
   * km.
   */
  tick: { unit: number; format: (value: number) => string }
}

export type CardioMetricName = 'duration' | 'distance' | 'hr'

export const CARDIO_METRICS: Record<CardioMetricName, CardioMetric> = {
  duration: {
    label: 'Длительность',
    caption: 'Суммарная длительность за день',
    find: ({ totalDurationSeconds }) => totalDurationSeconds,
    format: formatCardioDuration,
    tick: { unit: 60, format: (seconds) => `${Math.round(seconds / 60)} мин` },
  },
  distance: {
    label: 'Дистанция',
    caption: 'Суммарная дистанция за день',
    find: ({ totalDistanceMeters }) => totalDistanceMeters,
    format: formatDistance,
    tick: { unit: 100, format: formatDistance },
  },
  hr: {
    label: 'Ср. пульс',
    caption: 'Средний пульс за день',
    find: ({ avgHeartRate }) => avgHeartRate || null, // 0 means "not recorded"
    format: (rate) => `${rate} уд/мин`,
    tick: { unit: 1, format: String },
  },
}
