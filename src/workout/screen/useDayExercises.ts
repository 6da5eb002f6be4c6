import { computed, type ComputedRef } from 'vue'

import { compareByOrderThenId } from '@/domain/order'
import type { ProgramDayEntry } from '@/domain/program'

import type { WorkoutDraft } from '../drafts/useWorkoutDraft'
import type { WorkoutProps } from './workoutProps'

/** Gives a removed exercise its old position, before the exercise that now has the same order. */
const putBack = (exercise: ProgramDayEntry): ProgramDayEntry => ({
  ...exercise,
  order: Math.ceil(exercise.order) - 0.5,
})

/**
 * The exercises of a workout. One that the trainer removed from the program stays while it has entered
 * values, and after recording until the page is left.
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
    // Returns the same array if nothing changed: a new one would render all cards on every key press.
    return added.length === 0 && kept.length === before.length ? before : [...kept, ...added]
  })

  return {
    exercises: computed(() =>
      [...workout.day.exercises, ...removed.value].sort(compareByOrderThenId),
    ),
    isRemoved,
  }
}
