import { ExerciseType } from '@/domain/exercise'
import type { StrengthProgress, StrengthProgressPoint } from '@/domain/progress'

import { exercises } from '../exercises/library'
import { resultsOfClient } from '../workouts/results'

/** The heaviest set of each day, oldest first; without an exercise, of the one trained last. */
export function strengthProgress(clientId: string, exerciseId?: string): StrengthProgress {
  const weighted = resultsOfClient(clientId, '', '9999')
    .filter((result) => exercises.get(result.exerciseId)?.exerciseTypeId === ExerciseType.Strength)
    .filter((result) => result.sets.some(({ weight }) => weight))
  const shownId = exerciseId ?? weighted.at(-1)?.exerciseId
  const days = new Map<string, StrengthProgressPoint>()
  for (const result of weighted.filter((result) => result.exerciseId === shownId)) {
    const date = result.recordedDate
    for (const { weight, reps } of result.sets) {
      const heaviest = days.get(date) ?? { date, maxWeight: 0, maxReps: 0 }
      const set = { date, maxWeight: weight ?? 0, maxReps: reps ?? 0 }
      const isBetter =
        set.maxWeight > heaviest.maxWeight ||
        (set.maxWeight === heaviest.maxWeight && set.maxReps > heaviest.maxReps)
      days.set(date, isBetter ? set : heaviest)
    }
  }
  return { dataPoints: [...days.values()].sort((a, b) => a.date.localeCompare(b.date)) }
}
