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
  isDeload: boolean
  /** The results of this training day that this device knows. */
  dayResults: readonly ShownResult[]
  exercises: readonly ExerciseToDo[]
}

const byRecency = (a: WorkoutResult, b: WorkoutResult): number =>
  b.recordedDate.localeCompare(a.recordedDate) ||
  b.createdOnUtc.localeCompare(a.createdOnUtc) ||
  b.id.localeCompare(a.id)

/** Whether a workout can begin with these sets. Those of a deload are too light for a normal one. */
const isModel = (result: WorkoutResult, isDeload: boolean): boolean =>
  result.sets.length > 0 && (isDeload || !result.isDeload)

/**
 * The best earlier result on this device, for when the service can't be reached or lacks it yet: the latest
 * one, but a deload's only in a deload or if there is no other.
 */
export function findPrevious(
  results: readonly ShownResult[],
  { exerciseEntryId, originalExerciseId, effectiveExerciseId }: ExerciseToDo,
  { date, isDeload }: Pick<Workout, 'date' | 'isDeload'>,
): ShownResult | null {
  const earlier = results
    .filter(
      (result) =>
        result.exerciseEntryId === exerciseEntryId &&
        result.recordedDate < date &&
        result.sets.length > 0 &&
        (result.performedExercise?.exerciseId ?? originalExerciseId) === effectiveExerciseId,
    )
    .sort(byRecency)
  return earlier.find((result) => isModel(result, isDeload)) ?? earlier[0] ?? null
}

const MOST_QUESTIONS = 5

/** Asks for ever earlier results until one is a model; null if there is none. */
async function searchBack(
  ask: (beforeDate: string) => Promise<WorkoutResult | null>,
  latest: WorkoutResult,
  isDeload: boolean,
): Promise<WorkoutResult | null> {
  let found: WorkoutResult | null = latest
  for (let questions = 0; found && questions < MOST_QUESTIONS; questions += 1) {
    // eslint-disable-next-line no-await-in-loop -- each answer names the date for the next question
    found = await ask(found.recordedDate)
    if (found && isModel(found, isDeload)) return found
  }
  return null
}

/** The previous result by entry id. Null: never done before; undefined: not loaded yet. */
export function usePreviousResults(scope: WorkoutScope, workout: MaybeRefOrGetter<Workout>) {
  const searches = computed(() => {
    const { programId, date, exercises } = toValue(workout)
    return exercises.map(({ exerciseEntryId, effectiveExerciseId }) => ({
      toKey: (beforeDate: string) =>
        queryKeys.effectivePreviousResults.entry(
          programId,
          scope.name,
          beforeDate,
          exerciseEntryId,
          effectiveExerciseId,
        ),
      ask: (beforeDate: string) =>
        workoutsApi(scope).getPrevious({
          programId,
          exerciseEntryId,
          effectiveExerciseId,
          beforeDate,
        }),
      enabled: ![programId, date, effectiveExerciseId].includes(''),
    }))
  })
  const latest = useQueries({
    queries: computed(() => {
      const { date } = toValue(workout)
      return searches.value.map(({ toKey, ask, enabled }) => ({
        queryKey: toKey(date),
        queryFn: () => ask(date),
        enabled,
      }))
    }),
    shallow: true,
  })
  /** Asked only where the latest result is no model. */
  const models = useQueries({
    queries: computed(() => {
      const { isDeload } = toValue(workout)
      return searches.value.map(({ toKey, ask }, index) => {
        const found = latest.value[index]?.data
        const isNeeded = Boolean(found && !isModel(found, isDeload))
        return {
          queryKey: [...toKey(found?.recordedDate ?? ''), 'model', isDeload],
          queryFn: () => (found ? searchBack(ask, found, isDeload) : null),
          enabled: isNeeded,
        }
      })
    }),
    shallow: true,
  })
  return computed(() => {
    const { dayResults, exercises, ...session } = toValue(workout)
    const isFit = (result: WorkoutResult) => isModel(result, session.isDeload)
    return new Map(
      exercises.map((exercise, index) => {
        const last = latest.value[index]?.data
        const answer = last && !isFit(last) ? (models.value[index]?.data ?? last) : last
        const here = findPrevious(dayResults, exercise, session)
        if (!here || !answer) return [exercise.exerciseEntryId, here ?? answer]
        // Heavy and light days use different loads, so a result of another training day comes last.
        const isElsewhere = answer.exerciseEntryId !== exercise.exerciseEntryId
        const isHereLater = isElsewhere || byRecency(here, answer) < 0
        const isHereBetter = isFit(here) === isFit(answer) ? isHereLater : isFit(here)
        return [exercise.exerciseEntryId, isHereBetter ? here : answer]
      }),
    )
  })
}
