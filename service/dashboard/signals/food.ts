/*
 * Watches the food diary for silence and for too little protein. Both watches judge days before
 * `today` and need at least four usable days, so a sparse diary gives no finding. The first
 * measures the gap after the last entry, the second the share of low days in the past week.
 */
import { countPresentDays, type Absent } from '../../clients/absences'
import { addDays } from '../../dates'
import { countDays, formatNumber } from '../words'
import type { ClientHistory } from './history'
import type { Finding } from './watch'

const SHORTEST_SILENCE = 5
const FEWEST_DAYS = 4

type FoodHistory = Pick<ClientHistory, 'foodDays' | 'hasTargetOn'> & { client: Absent }

/** Only past days count, since later ones may contain planned food. */
export function lapsedFoodLogging(
  { client, foodDays, hasTargetOn }: FoodHistory,
  today: string,
): Finding | null {
  const last = foodDays.findLast(({ date }) => date < today)?.date
  if (!last || !hasTargetOn(today)) return null
  // Today isn't over and doesn't count: with the last entry on the 14th and today the 20th, the
  // silence is 5 days.
  const silence = countPresentDays(client, last, addDays(today, -1))
  if (silence < SHORTEST_SILENCE) return null
  // The window is the 14 days that end with the last entry, so the silence itself doesn't weaken
  // the habit.
  const twoWeeksBefore = addDays(last, -14)
  const before = foodDays.filter(({ date }) => date > twoWeeksBefore && date <= last)
  if (before.length < FEWEST_DAYS) return null
  return {
    severity: 'warning',
    description: `В дневнике питания нет записей ${countDays(silence)}`,
    path: 'nutrition',
  }
}

export function chronicLowProtein({ foodDays }: FoodHistory, today: string): Finding | null {
  const weekAgo = addDays(today, -7)
  // Days with unknown protein, or with a missing or zero target, count neither as low nor as
  // enough.
  const week = foodDays.flatMap(({ date, protein, target }) =>
    date >= weekAgo && date < today && protein !== null && target?.protein
      ? [{ protein, target: target.protein }]
      : [],
  )
  const low = week.filter(({ protein, target }) => protein < target * 0.8)
  // After this line `low` has at least three days, so the averages below can't divide by zero.
  if (week.length < FEWEST_DAYS || low.length < week.length * 0.7) return null
  const average = (grams: number[]): string =>
    formatNumber(Math.round(grams.reduce((sum, value) => sum + value, 0) / grams.length))
  // Averages cover the low days alone, so the text describes the shortfall and not the whole week.
  const eaten = average(low.map(({ protein }) => protein))
  const wanted = average(low.map(({ target }) => target))
  return {
    severity: 'warning',
    description: `Мало белка ${countDays(low.length)} из ${week.length}: около ${eaten} г при цели ${wanted} г`,
    path: 'nutrition',
  }
}
