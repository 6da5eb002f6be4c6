import { computed, ref, watch, type Ref } from 'vue'

import { daysBetween, useCalendarDays } from '@/core/dates'
import { useAuthStore } from '@/identity/authStore'

import { listDrafts } from '../drafts/storage'
import { findBegunDate } from '../drafts/unfinished'
import { trainerScope } from '../scope'
import type { Workout } from './useWorkout'
import type { WorkoutProps } from './workoutProps'

/**
 * Whether a workout records under another day than today: its page was left open, or it is continued days
 * later. One that runs past midnight belongs to the day on which it began.
 */
export function useOtherDay(
  workout: WorkoutProps,
  { hasBegun, results }: Pick<Workout, 'hasBegun' | 'results'>,
): Readonly<Ref<boolean>> {
  const auth = useAuthStore()
  const dayIn = useCalendarDays()
  const isLate = ref(false)
  const isOfEvening = () => workout.date === dayIn(workout.timeZone).evening

  function runsPastMidnight(): boolean {
    const day = dayIn(workout.timeZone)
    if (isOfEvening()) return hasBegun.value
    const drafts = listDrafts(auth.durableAuthorizationScopeId ?? '')
    const place = { mode: workout.scope.name, dayId: workout.day.id }
    const isNear = Math.abs(daysBetween(workout.date, day.today)) === 1
    return isNear && findBegunDate(drafts, place, day) === workout.date
  }

  const isDayKnown = (): boolean =>
    !workout.learnDate && (workout.timeZone !== undefined || workout.scope !== trainerScope)

  // Not looked up while somebody types, which would make an old workout one that is under way.
  watch(
    [() => dayIn(workout.timeZone), () => workout.date, isDayKnown],
    ([{ today }, date, isKnown]) =>
      (isLate.value = isKnown && date !== today && !runsPastMidnight()),
    { immediate: true },
  )
  // Results of the evening may be loaded later than the page.
  return computed(() => isLate.value && !(isOfEvening() && results.value.size > 0))
}
