import { useQueries } from '@tanstack/vue-query'
import { computed, toValue, type ComputedRef, type MaybeRefOrGetter } from 'vue'

import { queryKeys } from '@/core/queryKeys'
import type { ProgramDayEntry } from '@/domain/program'
import type { WorkoutResult } from '@/domain/workout'

interface RecordedWorkout {
  /** Whose results they are: "client", "trainer:{clientId}" or "self". */
  scopeKey: MaybeRefOrGetter<string>
  programId: MaybeRefOrGetter<string>
  /** The day of the workout. */
  beforeDate: MaybeRefOrGetter<string>
  entries: MaybeRefOrGetter<readonly Pick<ProgramDayEntry, 'id' | 'originalExerciseId'>[]>
  /** What is done instead of the prescribed exercises, by entry. */
  targetExerciseIds: MaybeRefOrGetter<Readonly<Record<string, string>>>
  fetchPrevious: (
    exerciseEntryId: string,
    programId: string,
    beforeDate: string,
    effectiveExerciseId: string,
  ) => Promise<WorkoutResult | null>
}

/**
 * What was done the last time with each exercise of a day, by entry: with the one that is done today,
 * not with the one it replaces. Null when there is nothing, or nothing yet.
 */
export function useEffectivePreviousResults(workout: RecordedWorkout): {
  byEntry: ComputedRef<Record<string, WorkoutResult | null>>
} {
  const entries = computed(() =>
    toValue(workout.entries).map(({ id, originalExerciseId }) => ({
      id,
      exerciseId: toValue(workout.targetExerciseIds)[id] ?? originalExerciseId ?? '',
    })),
  )
  const answers = useQueries({
    queries: computed(() => {
      const scopeKey = toValue(workout.scopeKey)
      const programId = toValue(workout.programId)
      const beforeDate = toValue(workout.beforeDate)
      return entries.value.map(({ id, exerciseId }) => ({
        queryKey: queryKeys.effectivePreviousResults.entry(
          programId,
          scopeKey,
          beforeDate,
          id,
          exerciseId,
        ),
        queryFn: () => workout.fetchPrevious(id, programId, beforeDate, exerciseId),
        enabled: [scopeKey, programId, beforeDate, id, exerciseId].every(Boolean),
        select: (result: WorkoutResult | null) => ({ id, exerciseId, result }),
      }))
    }),
    shallow: true,
  })

  // For a moment after a change the answers are still those to the questions before it.
  const findResult = (entry: { id: string; exerciseId: string }): WorkoutResult | null =>
    answers.value.find(({ data }) => data?.id === entry.id && data.exerciseId === entry.exerciseId)
      ?.data?.result ?? null

  return {
    byEntry: computed(() =>
      Object.fromEntries(entries.value.map((entry) => [entry.id, findResult(entry)])),
    ),
  }
}
