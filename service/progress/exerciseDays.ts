import type { ExerciseType } from '@/domain/exercise'
import type { CardioExercise } from '@/domain/exerciseProgress'

import { exercises, findSystemExercise } from '../exercises/library'
import { groupBy } from '../groupBy'
import { resultsOfAthlete } from '../workouts/results'
import { isDone, type ResultRow } from '../workouts/sessions'

export const findExercise = (id: string) => exercises.get(id) ?? findSystemExercise(id)

/** Results of all completed exercises of one type, oldest first. */
export const doneOfType = (clientId: string, type: ExerciseType, from = ''): ResultRow[] =>
  resultsOfAthlete(clientId, from, '9999')
    .filter((result) => isDone(result) && result.sets.length > 0)
    .filter((result) => findExercise(result.exerciseId)?.exerciseTypeId === type)

/** The exercises of these results, each once, the latest first. */
export function listExercises(results: readonly ResultRow[]): CardioExercise[] {
  const ids = new Set(results.toReversed().map(({ exerciseId }) => exerciseId))
  return [...ids].map((exerciseId) => ({
    exerciseId,
    exerciseName: findExercise(exerciseId)?.name ?? '',
  }))
}

/** Results grouped by day, oldest first. */
export const byDate = (results: readonly ResultRow[]): [date: string, results: ResultRow[]][] =>
  [...groupBy(results, ({ recordedDate }) => recordedDate)].sort(([a], [b]) => a.localeCompare(b))
