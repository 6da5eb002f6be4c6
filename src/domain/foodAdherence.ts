import type { LocalDate } from '@/core/dates'

import type { MacroTargets } from './nutrition'

export interface AdherenceDay {
  date: LocalDate
  entriesCount: number
  /** The day's calories were recorded as one number instead of food by food. */
  hasDayTotal: boolean
  totalCalories: number
  /** Null on days for which there was no target. */
  targetCalories: number | null
}

export type AdherenceRating = 'empty' | 'neutral' | 'onTarget' | 'deviation' | 'farOff'

/** How close a day came to its calorie target; `neutral` for a day without a target. */
export function rateAdherence(day: AdherenceDay): AdherenceRating {
  if (day.entriesCount === 0 && !day.hasDayTotal) return 'empty'
  if (!day.targetCalories) return 'neutral'
  const ratio = day.totalCalories / day.targetCalories
  if (ratio >= 0.85 && ratio <= 1.1) return 'onTarget'
  return ratio >= 0.7 && ratio <= 1.25 ? 'deviation' : 'farOff'
}

export interface WeekAdherence {
  /** The oldest first. */
  days: AdherenceDay[]
}

/** How steadily a client keeps their food diary. */
export interface DiarySummary {
  lastEntryAt: string | null
  last7DaysWithEntries: number
  last30DaysWithEntries: number
}

/** Targets that a client had for some time; the current ones come first. */
export interface TargetHistoryEntry extends MacroTargets {
  effectiveFrom: LocalDate
  /** Null for the current targets. */
  effectiveUntil: LocalDate | null
  changeReason: string | null
}
