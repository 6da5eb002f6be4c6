import { useQueryClient } from '@tanstack/vue-query'
import { computed } from 'vue'

import { formatLocalDate, useToday } from '@/core/dates'
import { findWorkoutScope } from '@/core/workoutPaths'
import type { WorkoutLaunchClient } from '@/domain/workoutLaunch'
import { useAuthStore } from '@/identity/authStore'
import { seedProgramCachesFromLaunch, useWorkoutLaunch } from '@/programs/launchQuery'

import { findEnteredDays } from '../drafts/unfinished'
import { useQueue } from '../results/useQueue'
import { ofToday, proposeDay, withRecorded } from './launchedDays'

/** Everybody who has a program, with what is recorded today, also where it has not arrived yet. */
export function useLaunchedClients() {
  const queryClient = useQueryClient()
  const launch = useWorkoutLaunch()
  const queue = useQueue()
  const { today } = useToday()

  const data = computed(() => {
    const told = launch.data.value
    if (!told) return undefined
    const toldOn = formatLocalDate(new Date(launch.dataUpdatedAt.value))
    return queue.value
      .filter(({ path }) => findWorkoutScope(path) === 'trainer')
      .sort((a, b) => a.capturedAt.localeCompare(b.capturedAt))
      .reduce(
        (known, op) => withRecorded(known, op, today.value),
        toldOn === today.value ? told : ofToday(told, today.value),
      ).clients
  })
  const auth = useAuthStore()
  const enteredDayIds = computed(() =>
    findEnteredDays(auth.durableAuthorizationScopeId ?? '', today.value),
  )
  return {
    query: { ...launch, data },
    proposeDay: (card: WorkoutLaunchClient) => proposeDay(card, today.value, enteredDayIds.value),
    /** A workout that is opened next finds its program and results, however long ago they came. */
    layReady: () => seedProgramCachesFromLaunch(queryClient),
  }
}
