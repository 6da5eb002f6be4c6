import { daysBetween, type LocalDate } from '@/core/dates'
import type { ProgramDuration } from '@/domain/program'

/** Of the program's weeks the one that today belongs to; before them the first, after them the last. */
export function findWeek(
  { startDate, weeks }: Pick<ProgramDuration, 'startDate' | 'weeks'>,
  today: LocalDate,
): number {
  const week = Math.floor(daysBetween(startDate, today) / 7) + 1
  return Math.max(1, Math.min(week, weeks))
}
