/*
 * Turns a client's strength results into chart points: weightedResults drops those without any
 * weight, and strengthProgress narrows them to one exercise and one set a day.
 */
import { ExerciseType } from '@/domain/exercise'
import type { StrengthProgress, StrengthProgressPoint } from '@/domain/progress'

import type { ResultRow } from '../workouts/sessions'
import { doneOfType } from './exerciseDays'

/**
 * A weight of null or 0 doesn't count, but one weighted set keeps the whole result.
 */
export const weightedResults = (clientId: string): ResultRow[] =>
  doneOfType(clientId, ExerciseType.Strength).filter(({ sets }) => sets.some((set) => set.weight))

/** The heaviest set of each day, oldest first. By default, of the last trained exercise. */
export function strengthProgress(clientId: string, exerciseId?: string): StrengthProgress {
  const weighted = weightedResults(clientId)
  // Without any weighted result this stays undefined and the chart is empty.
  const shownId = exerciseId ?? weighted.at(-1)?.exerciseId
  const days = new Map<string, StrengthProgressPoint>()
  for (const result of weighted.filter((result) => result.exerciseId === shownId)) {
    const date = result.recordedDate
    for (const { weight, reps } of result.sets) {
      const heaviest = days.get(date) ?? { date, maxWeight: 0, maxReps: 0 }
      const set = { date, maxWeight: weight ?? 0, maxReps: reps ?? 0 }
      // Repetitions only decide between equal weights: of 80 × 5, 80 × 8 and 70 × 12, the day
      // shows 80 × 8.
      const isBetter =
        set.maxWeight > heaviest.maxWeight ||
        (set.maxWeight === heaviest.maxWeight && set.maxReps > heaviest.maxReps)
      days.set(date, isBetter ? set : heaviest)
    }
  }
  return { dataPoints: [...days.values()].sort((a, b) => a.date.localeCompare(b.date)) }
}
