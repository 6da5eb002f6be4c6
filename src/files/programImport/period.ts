import type { LocalDate } from '@/core/dates'

export interface ImportPeriod {
  startDate: LocalDate
  /** The duration; null while the field is empty. */
  weeks: number | null
}
