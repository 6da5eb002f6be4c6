import { useQueryClient } from '@tanstack/vue-query'

import { changeAnswer } from '@/core/queryHooks'
import type { WorkoutResult } from '@/domain/workout'

import { readStoredResults } from '../results/readStoredResults'
import { refreshWorkouts } from '../results/staleKeys'
import { clientScope } from '../scope'

/** What the service has of a client's training day, without what waits on this device. */
export function useStoredResults(workout: { program: { id: string }; day: { id: string } }) {
  const queryClient = useQueryClient()
  const ids = () => [workout.program.id, workout.day.id] as const
  const toKey = () => clientScope.keys.dayResults(...ids())

  return {
    read: (): Promise<WorkoutResult[]> => readStoredResults(queryClient, clientScope, ...ids()),
    remove(resultId: string): void {
      changeAnswer<WorkoutResult[]>(queryClient, toKey(), (results) =>
        results.filter(({ id }) => id !== resultId),
      )
    },
    /** All that shows or counts them, in every tab. */
    refresh(): void {
      const [programId, trainingDayId] = ids()
      refreshWorkouts(queryClient, { scope: 'client', programId, trainingDayId })
    },
  }
}

export type StoredResults = ReturnType<typeof useStoredResults>
