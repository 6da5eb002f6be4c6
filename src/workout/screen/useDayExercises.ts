import { computed, type ComputedRef } from 'vue'

import { compareByOrderThenId } from '@/domain/order'
import type { ProgramDayEntry } from '@/domain/program'

import type { WorkoutDraft } from '../drafts/useWorkoutDraft'
import type { WorkoutProps } from './workoutProps'

/** It stands before the one that has taken its place. */
const putBack = (exercise: ProgramDayEntry): ProgramDayEntry => ({
  ...exercise,
  order: Math.ceil(exercise.order) - 0.5,
})

/**
 * The exercises of a workout. What the trainer removes while something of it is entered stays until that
 * is recorded or dropped; recorded, it stays with the others until the page is left.
 */
export function useDayExercises(
  workout: WorkoutProps,
  draft: WorkoutDraft,
  isRecorded: (entryId: string) => boolean,
): {
  exercises: ComputedRef<ProgramDayEntry[]>
  isRemoved: (entryId: string) => boolean
} {
  const plannedIds = computed(() => new Set(workout.day.exercises.map(({ id }) => id)))
  const isRemoved = (entryId: string): boolean => !plannedIds.value.has(entryId)

  const removed = computed((before: readonly ProgramDayEntry[] = []) => {
    const entered = draft.listExercises().filter(({ id }) => isRemoved(id))
    const enteredIds = new Set(entered.map(({ id }) => id))
    const kept = before.filter(({ id }) => isRemoved(id) && (enteredIds.has(id) || isRecorded(id)))
    const keptIds = new Set(kept.map(({ id }) => id))
    const added = entered.filter(({ id }) => !keptIds.has(id)).map(putBack)
    // The same list with every key would draw all cards anew.
    return added.length === 0 && kept.length === before.length ? before : [...kept, ...added]
  })

  return {
    exercises: computed(() =>
      [...workout.day.exercises, ...removed.value].sort(compareByOrderThenId),
    ),
    isRemoved,
  }
}
