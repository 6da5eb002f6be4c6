import { daysBetween, type LocalDate } from '@/core/dates'
import type { ProgramDuration } from '@/domain/program'

/** The program's current week; the first one before its start, the last one after its end. */
export function findWeek(
  { startDate, weeks }: Pick<ProgramDuration, 'startDate' | 'weeks'>,
  today: LocalDate,
): number {
  const week = Math.floor(daysBetween(startDate, today) / 7) + 1
  return Math.max(1, Math.min(week, weeks))
}
