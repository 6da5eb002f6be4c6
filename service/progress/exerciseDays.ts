import type { ExerciseType } from '@/domain/exercise'
import type { CardioExercise } from '@/domain/exerciseProgress'

import { exercises, findSystemExercise } from '../exercises/library'
import { groupBy } from '../groupBy'
import { resultsOfAthlete } from '../workouts/results'
import { isDone, type ResultRow } from '../workouts/sessions'

export const findExercise = (id: string) => exercises.get(id) ?? findSystemExercise(id)

/** What was done of one type of exercise, oldest first. */
export const doneOfType = (clientId: string, type: ExerciseType, from = ''): ResultRow[] =>
  resultsOfAthlete(clientId, from, '9999')
    .filter((result) => isDone(result) && result.sets.length > 0)
    .filter((result) => findExercise(result.exerciseId)?.exerciseTypeId === type)

/** Each exercise once, the one done last first. */
export function listExercises(results: readonly ResultRow[]): CardioExercise[] {
  const ids = new Set(results.toReversed().map(({ exerciseId }) => exerciseId))
  return [...ids].map((exerciseId) => ({
    exerciseId,
    exerciseName: findExercise(exerciseId)?.name ?? '',
  }))
}

/** Several results of one day belong to one session. */
export const byDate = (results: readonly ResultRow[]): [date: string, results: ResultRow[]][] =>
  [...groupBy(results, ({ recordedDate }) => recordedDate)].sort(([a], [b]) => a.localeCompare(b))
