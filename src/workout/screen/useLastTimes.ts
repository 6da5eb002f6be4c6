import { computed, type ComputedRef } from 'vue'

import type { ProgramDayEntry } from '@/domain/program'
import type { PerformedExercise } from '@/domain/workout'

import type { ShownResult } from '../dayResults'
import { usePreviousResults, type ExerciseToDo } from '../previousResults'
import type { WorkoutProps } from './workoutProps'

/** What was done the last time of each exercise, or of what is done in its place. */
export function useLastTimes(
  workout: WorkoutProps,
  dayExercises: ComputedRef<readonly ProgramDayEntry[]>,
  dayResults: ComputedRef<readonly ShownResult[]>,
  findReplacement: (entryId: string) => PerformedExercise | null | undefined,
) {
  const toDo = ({ id, originalExerciseId = '' }: ProgramDayEntry): ExerciseToDo => {
    const effectiveExerciseId = findReplacement(id)?.exerciseId ?? originalExerciseId
    return { exerciseEntryId: id, originalExerciseId, effectiveExerciseId }
  }
  /** The same list as long as nothing else is done: every key would have all asked for again. */
  const exercises = computed((former?: ExerciseToDo[]) => {
    const next = dayExercises.value.map(toDo)
    return former && JSON.stringify(next) === JSON.stringify(former) ? former : next
  })
  return usePreviousResults(
    workout.scope,
    computed(() => ({
      programId: workout.program.id,
      date: workout.date,
      dayResults: dayResults.value,
      exercises: exercises.value,
    })),
  )
}
