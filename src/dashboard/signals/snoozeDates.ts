import { addDaysToDate, parseLocalDate, type LocalDate } from '@/core/dates'

/** On a Monday that is the next one: nobody snoozes a signal until now. */
function daysUntilMonday(today: LocalDate): number {
  const weekday = parseLocalDate(today).getDay()
  return weekday === 0 ? 1 : 8 - weekday
}

/** The days until which signals are mostly snoozed. */
export const listSnoozeDates = (today: LocalDate): { label: string; id: LocalDate }[] => [
  { label: 'Завтра', id: addDaysToDate(today, 1) },
  { label: 'Пн', id: addDaysToDate(today, daysUntilMonday(today)) },
  { label: 'Неделя', id: addDaysToDate(today, 7) },
]
