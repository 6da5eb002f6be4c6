import { useQueryClient } from '@tanstack/vue-query'

import { changeAnswer } from '@/core/queryHooks'
import type { WorkoutResult } from '@/domain/workout'

import { readStoredResults } from '../results/readStoredResults'
import { refreshWorkouts } from '../results/staleKeys'
import { clientScope } from '../scope'

/** The service's results of a client's training day, without unsent ones of this device. */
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
    /** Reloads every query, in all tabs, that shows or counts the day's results. */
    refresh(): void {
      const [programId, trainingDayId] = ids()
      refreshWorkouts(queryClient, { scope: 'client', programId, trainingDayId })
    },
  }
}

export type StoredResults = ReturnType<typeof useStoredResults>
