import type { LocalDate } from '@/core/dates'

import type { MacroTargets } from './nutrition'

export interface AdherenceDay {
  date: LocalDate
  entriesCount: number
  /** One number for the day, in place of its entries. */
  hasDayTotal: boolean
  totalCalories: number
  /** Null on days for which there was no target. */
  targetCalories: number | null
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
  /** Null for the current ones. */
  effectiveUntil: LocalDate | null
  changeReason: string | null
}
