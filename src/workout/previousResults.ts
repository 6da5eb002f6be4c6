import { useQueries } from '@tanstack/vue-query'
import { computed, toValue, type MaybeRefOrGetter } from 'vue'

import { queryKeys } from '@/core/queryKeys'
import type { WorkoutResult } from '@/domain/workout'

import { workoutsApi } from './api'
import type { ShownResult } from './results/shownResult'
import type { WorkoutScope } from './scope'

/** An exercise of the workout with the exercise that will really be done: itself or a replacement. */
export interface ExerciseToDo {
  exerciseEntryId: string
  originalExerciseId: string
  effectiveExerciseId: string
}

interface Workout {
  programId: string
  date: string
  /** The results of this training day that this device knows. */
  dayResults: readonly ShownResult[]
  exercises: readonly ExerciseToDo[]
}

const byRecency = (a: WorkoutResult, b: WorkoutResult): number =>
  b.recordedDate.localeCompare(a.recordedDate) ||
  b.createdOnUtc.localeCompare(a.createdOnUtc) ||
  b.id.localeCompare(a.id)

/** The latest earlier result on this device, for when the service can't be reached or lacks it yet. */
export function findPrevious(
  results: readonly ShownResult[],
  { exerciseEntryId, originalExerciseId, effectiveExerciseId }: ExerciseToDo,
  date: string,
): ShownResult | null {
  const earlier = results.filter(
    (result) =>
      result.exerciseEntryId === exerciseEntryId &&
      result.recordedDate < date &&
      result.sets.length > 0 &&
      (result.performedExercise?.exerciseId ?? originalExerciseId) === effectiveExerciseId,
  )
  return earlier.sort(byRecency)[0] ?? null
}

/** The previous result by entry id. Null: never done before; undefined: not loaded yet. */
export function usePreviousResults(scope: WorkoutScope, workout: MaybeRefOrGetter<Workout>) {
  const answers = useQueries({
    queries: computed(() => {
      const { programId, date: beforeDate, exercises } = toValue(workout)
      return exercises.map(({ exerciseEntryId, effectiveExerciseId }) => ({
        queryKey: queryKeys.effectivePreviousResults.entry(
          programId,
          scope.name,
          beforeDate,
          exerciseEntryId,
          effectiveExerciseId,
        ),
        queryFn: () =>
          workoutsApi(scope).getPrevious({
            programId,
            exerciseEntryId,
            effectiveExerciseId,
            beforeDate,
          }),
        enabled: ![programId, beforeDate, effectiveExerciseId].includes(''),
      }))
    }),
    shallow: true,
  })
  return computed(() => {
    const { dayResults, date, exercises } = toValue(workout)
    return new Map(
      exercises.map((exercise, index) => {
        const answer = answers.value[index]?.data
        const here = findPrevious(dayResults, exercise, date)
        // Heavy and light days use different loads, so a result of another training day comes last.
        const isElsewhere = answer?.exerciseEntryId !== exercise.exerciseEntryId
        const isHereLater = here && (!answer || isElsewhere || byRecency(here, answer) < 0)
        return [exercise.exerciseEntryId, isHereLater ? here : answer]
      }),
    )
  })
}
