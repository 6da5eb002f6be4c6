import { computed } from 'vue'

import { useToday } from '@/core/dates'
import type { WorkoutLaunchClient } from '@/domain/workoutLaunch'
import { useAuthStore } from '@/identity/authStore'
import { useWorkoutLaunch } from '@/programs/launchQuery'

import { useKnownResults } from '../dayResults'
import { findEnteredDays } from '../drafts/unfinished'
import { trainerScope } from '../scope'
import { proposeDay, recount } from './launchedDays'

/** Everybody who has a program, with what is recorded today, also where it has not arrived yet. */
export function useLaunchedClients() {
  const launch = useWorkoutLaunch()
  const { complete } = useKnownResults(trainerScope)
  const { today } = useToday()

  const data = computed(() =>
    launch.data.value?.clients.map((card) => {
      const resultsByDay = card.resultsByDay.map(({ dayId, results }) => {
        const told = { data: results, dataUpdatedAt: launch.dataUpdatedAt.value }
        return { dayId, results: [...(complete([card.program.id, dayId], told) ?? [])] }
      })
      return recount({ ...card, resultsByDay }, today.value)
    }),
  )
  const auth = useAuthStore()
  const enteredDayIds = computed(() =>
    findEnteredDays(auth.durableAuthorizationScopeId ?? '', today.value),
  )
  return {
    query: { ...launch, data },
    proposeDay: (card: WorkoutLaunchClient) => proposeDay(card, today.value, enteredDayIds.value),
  }
}
