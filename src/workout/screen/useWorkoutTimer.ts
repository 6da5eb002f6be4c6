import { watch, watchEffect, type Ref } from 'vue'
import { useRoute } from 'vue-router'

import { useRestTimer } from '@/rest-timer/useRestTimer'

import type { WorkoutProps } from './workoutProps'

const identify = ({ scope, program, day }: WorkoutProps): string =>
  [scope.rest.ownerOf(program.clientId), program.id, day.id].join(':')

/**
 * Ties the rest timer to its workout: the timer links back to it and is stopped when it is finished.
 * Trainers may train several clients at a time.
 */
export function useWorkoutTimer(workout: WorkoutProps, isFinished: Readonly<Ref<boolean>>): void {
  const { context, setWorkoutContext, cancelTimer } = useRestTimer()
  const route = useRoute()
  const { path } = route

  watchEffect(() => {
    if (route.path !== path) return // runs once more for the next page, before this one is unmounted
    setWorkoutContext({
      workoutScope: identify(workout),
      returnPath: route.fullPath,
      label: workout.day.name || workout.scope.rest.label,
    })
  })
  watch(isFinished, (isFinished) => {
    if (isFinished && context.value.workoutScope === identify(workout)) void cancelTimer()
  })
}
