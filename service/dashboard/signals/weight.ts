/*
 * Compares weekly averages of the client's weight with the goal and returns a finding or null. The
 * averages cover adjoining weeks that end yesterday, 7 days ago and so on, so today's weighing has
 * no influence. If an average that a check depends on is missing, it stays silent rather than
 * guess.
 */
import { CLIENT_GOAL_LABELS } from '@/domain/client'

import { addDays } from '../../dates'
import { formatNumber } from '../words'
import type { ClientHistory } from './history'
import type { Watch } from './watch'

const Goal = { MassGain: 1, WeightLoss: 2 } as const

/** The average of the week before `day`, since single weighings vary. */
function averageBefore({ weighings }: ClientHistory, day: string): number | null {
  const from = addDays(day, -7)
  const week = weighings.filter(({ recordedDate }) => recordedDate >= from && recordedDate < day)
  // A single weighing isn't an average worth comparing, and an empty week would divide by zero.
  if (week.length < 2) return null
  return week.reduce((sum, { weight }) => sum + weight, 0) / week.length
}

const describeGoal = (goalId: number): string =>
  `цель — ${(CLIENT_GOAL_LABELS[goalId] ?? '').toLowerCase()}`

const signed = (kilograms: number): string =>
  `${kilograms > 0 ? '+' : '−'}${formatNumber(Math.abs(kilograms))} кг`

export const weightWrongDirection: Watch = (history, today) => {
  const { goalId } = history.client
  const now = averageBefore(history, today)
  const weekAgo = averageBefore(history, addDays(today, -7))
  if (now === null || weekAgo === null) return null
  const change = now - weekAgo
  const twoWeeksAgo = averageBefore(history, addDays(today, -14))
  // Slow gain counts only when two weeks in a row each bring less than 0.2 kg: averages of 70,
  // 70.1 and 70.2 qualify. Without the oldest average, only a loss of 0.1 kg or more is wrong for
  // mass gain.
  const gainsTooLittle = twoWeeksAgo !== null && change < 0.2 && weekAgo - twoWeeksAgo < 0.2

  const isWrong =
    (goalId === Goal.WeightLoss && change > 0.5) ||
    (goalId === Goal.MassGain && (change <= -0.1 || gainsTooLittle))
  if (!isWrong) return null
  // Smaller changes would round to zero and read "+0 кг" or "−0 кг".
  const movement = Math.abs(change) < 0.05 ? 'не меняется неделю' : `${signed(change)} за неделю`
  return {
    severity: 'warning',
    description: `Вес ${movement}, ${describeGoal(goalId)}`,
    path: 'progress',
  }
}

export const stalledWeight: Watch = (history, today) => {
  const { goalId } = history.client
  if (goalId !== Goal.WeightLoss && goalId !== Goal.MassGain) return null
  const now = averageBefore(history, today)
  const twoWeeksAgo = averageBefore(history, addDays(today, -14))
  // Only the two ends are compared, so a swing in the week between them goes unnoticed.
  if (now === null || twoWeeksAgo === null || Math.abs(now - twoWeeksAgo) >= 0.3) return null
  return {
    severity: 'warning',
    description: `Вес 2 недели стоит на ${formatNumber(now)} кг, ${describeGoal(goalId)}`,
    path: 'progress',
  }
}
