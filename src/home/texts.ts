/*
 * Turns an hour, a number of days or a weight change into what the home page shows. The functions
 * are pure and independent of each other.
 */
import { countDays } from '@/core/format'
import type { CurrentWeight } from '@/domain/clientHome'

const STABLE_KG_PER_WEEK = 0.05

/**
 * Must stay in ascending order, because the first match wins: 6 is no longer below 6 and gives the
 * morning words, while 18 matches nothing and falls back to the evening.
 */
const GREETINGS = [
  { beforeHour: 6, words: 'Доброй ночи' },
  { beforeHour: 12, words: 'Доброе утро' },
  { beforeHour: 18, words: 'Добрый день' },
]

export function greet(hour: number, firstName?: string | null): string {
  const greeting = GREETINGS.find(({ beforeHour }) => hour < beforeHour)
  const words = greeting?.words ?? 'Добрый вечер'
  return firstName ? `${words}, ${firstName}!` : `${words}!`
}

export function describeTimeLeft(daysRemaining: number): string {
  if (daysRemaining < 0) return `Просрочен на ${countDays(-daysRemaining)}`
  return daysRemaining === 0 ? 'Сегодня' : `Осталось ${countDays(daysRemaining)}`
}

/**
 * Overdue days count as today here, unlike in describeTimeLeft.
 */
export function describeNextCheckin(daysRemaining: number): string {
  if (daysRemaining <= 0) return 'Следующий чек-ин сегодня'
  return `Следующий чек-ин ${daysRemaining === 1 ? 'завтра' : `через ${countDays(daysRemaining)}`}`
}

/** "stable" for a change that is rounded to zero on the screen. */
export function getShownTrend(weight: CurrentWeight | null): CurrentWeight['trend'] {
  if (!weight?.trend || weight.weeklyChange === null) return null
  return Math.abs(weight.weeklyChange) < STABLE_KG_PER_WEEK ? 'stable' : weight.trend
}
