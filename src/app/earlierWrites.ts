/*
 * Turns the counts and dates of earlier writes into Russian text.
 */
import { formatPluralCount, formatShortDate } from '@/core/format'
import type { EarlierWrites } from '@/core/outbox'

/**
 * Up to three dates are listed one by one. Of four or more, only the first and the last appear,
 * joined by a dash, so the dates must come in order.
 */
const SHOWN_DATES = 3

/** Returns texts such as "2 тренировки и 1 изменение" and " (3 мая, 5 мая)". */
export function nameEarlierWrites({ occasions, otherCount, dates }: EarlierWrites) {
  const remembered = occasions.map(({ count, words }) => formatPluralCount(count, ...words))
  const others = formatPluralCount(otherCount, 'изменение', 'изменения', 'изменений')
  const shown = dates.map(formatShortDate)
  const days = shown.length > SHOWN_DATES ? `${shown[0]} – ${shown.at(-1)}` : shown.join(', ')
  return {
    counts: [...remembered, ...(otherCount > 0 ? [others] : [])].join(' и '),
    days: days && ` (${days})`,
  }
}
