import { addDaysToDate, parseLocalDate, type LocalDate } from '@/core/dates'

/** 7 on a Monday, since a signal can't be snoozed until today. */
function daysUntilMonday(today: LocalDate): number {
  const weekday = parseLocalDate(today).getDay()
  return weekday === 0 ? 1 : 8 - weekday
}

/** The suggested dates for snoozing a signal. */
export const listSnoozeDates = (today: LocalDate): { label: string; id: LocalDate }[] => [
  { label: 'Завтра', id: addDaysToDate(today, 1) },
  { label: 'Пн', id: addDaysToDate(today, daysUntilMonday(today)) },
  { label: 'Неделя', id: addDaysToDate(today, 7) },
]
