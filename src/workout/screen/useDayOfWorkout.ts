import { computed, type ComputedRef } from 'vue'

import { useAuthStore } from '@/identity/authStore'

import { outlivesProgram } from '../drafts/content'
import { readDraft, toDraftKey, type DraftPlace } from '../drafts/storage'
import type { WorkoutDay } from './workoutProps'

/**
 * The training day of a workout. If the trainer removes the day from the program, its exercises with
 * entered values remain and can be recorded or discarded.
 */
export function useDayOfWorkout(
  getDays: () => readonly WorkoutDay[] | undefined,
  getPlace: () => DraftPlace | null,
): ComputedRef<WorkoutDay | undefined> {
  const auth = useAuthStore()
  let removed: WorkoutDay | undefined

  function findRemoved(place: DraftPlace): WorkoutDay | undefined {
    const scope = auth.durableAuthorizationScopeId
    const draft = scope && readDraft(toDraftKey(scope, place))
    return draft && outlivesProgram(draft)
      ? { id: place.dayId, name: 'Тренировка', exercises: [] }
      : undefined
  }

  return computed(() => {
    const place = getPlace()
    const days = getDays()
    if (!place || !days) return undefined
    const planned = days.find(({ id }) => id === place.dayId)
    if (planned) return planned
    removed ??= findRemoved(place) // kept even after its last exercise is recorded
    return removed
  })
}
