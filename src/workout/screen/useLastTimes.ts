import { computed, type ComputedRef } from 'vue'

import type { ProgramDayEntry } from '@/domain/program'
import type { PerformedExercise } from '@/domain/workout'

import type { ShownResult } from '../dayResults'
import { usePreviousResults, type ExerciseToDo } from '../previousResults'
import type { WorkoutProps } from './workoutProps'

/** The previous result of each exercise or of its replacement. */
export function useLastTimes(
  workout: WorkoutProps,
  dayExercises: ComputedRef<readonly ProgramDayEntry[]>,
  dayResults: ComputedRef<readonly ShownResult[]>,
  isDeload: () => boolean,
  findReplacement: (entryId: string) => PerformedExercise | null | undefined,
) {
  const toDo = ({ id, originalExerciseId = '' }: ProgramDayEntry): ExerciseToDo => {
    const effectiveExerciseId = findReplacement(id)?.exerciseId ?? originalExerciseId
    return { exerciseEntryId: id, originalExerciseId, effectiveExerciseId }
  }
  /** Returns the same array if the exercises are the same, so that typing sends no new requests. */
  const exercises = computed((former?: ExerciseToDo[]) => {
    const next = dayExercises.value.map(toDo)
    return former && JSON.stringify(next) === JSON.stringify(former) ? former : next
  })
  return usePreviousResults(
    workout.scope,
    computed(() => ({
      programId: workout.program.id,
      date: workout.date,
      isDeload: isDeload(),
      dayResults: dayResults.value,
      exercises: exercises.value,
    })),
  )
}
