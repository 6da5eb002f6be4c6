import type { LocalDate } from '@/core/dates'

export interface ImportPeriod {
  startDate: LocalDate
  /** Null while the field is empty. */
  weeks: number | null
}
