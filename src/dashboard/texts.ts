/*
 * Words the top of a trainer's dashboard: a greeting for the hour and a one-line count of the work
 * there is.
 */
import { formatPluralCount } from '@/core/format'
import type { TrainerDashboard } from '@/domain/trainerDashboard'

export function greet(hour: number, firstName: string | undefined): string {
  // Applies only from 12 on, since the next line puts the morning first: 3 is also below 18.
  const daytime = hour < 18 ? 'Добрый день' : 'Добрый вечер'
  const greeting = hour < 12 ? 'Доброе утро' : daytime
  return firstName ? `${greeting}, ${firstName}.` : `${greeting}.`
}

/** Summarises today's work in one line. */
export function describeToday({
  overview,
  expiringProgramsCount,
  redFlags,
}: TrainerDashboard): string {
  // The order here is the order in the line. The forms are spread into formatPluralCount, so they
  // must stay one, few, many.
  const work: { count: number; forms: [one: string, few: string, many: string] }[] = [
    { count: overview.pendingCheckIns, forms: ['чек-ин', 'чек-ина', 'чек-инов'] },
    {
      count: expiringProgramsCount,
      forms: ['программа кончается', 'программы кончаются', 'программ кончаются'],
    },
    { count: redFlags.length, forms: ['красный флаг', 'красных флага', 'красных флагов'] },
  ]
  // Zero counts are dropped, so an empty list means that there is nothing to do.
  const parts = work
    .filter(({ count }) => count > 0)
    .map(({ count, forms }) => formatPluralCount(count, ...forms))
  return parts.length > 0
    ? `Сегодня: ${parts.join(', ')}`
    : 'Сегодня всё проверено. Можно отдохнуть от ревью.'
}
