/*
 * Writes a local calendar date out in Russian, with weekday, day and month.
 */
import { parseLocalDate, type LocalDate } from '@/core/dates'

const longDate = new Intl.DateTimeFormat('ru', { weekday: 'long', day: 'numeric', month: 'long' })

/** "четверг, 16 апреля". */
export const formatLongDate = (date: LocalDate): string => longDate.format(parseLocalDate(date))
