import { useQuery, useQueryClient } from '@tanstack/vue-query'
import { computed, onScopeDispose, toValue, watch, type MaybeRefOrGetter } from 'vue'

import { apiClient } from '@/core/http'
import { readLongList } from '@/core/http/longList'
import { queryKeys } from '@/core/queryKeys'
import { useFetchAhead } from '@/core/useFetchAhead'
import type { WorkoutLaunch, WorkoutLaunchClient } from '@/domain/workoutLaunch'

import { foreseeLaunch } from './foreseenWrites'
import { followPrograms } from './launchedPlans'

const MINUTE = 60_000

const LAUNCH = {
  queryKey: queryKeys.workoutLaunch.data(),
  queryFn: async ({ signal }: { signal: AbortSignal }): Promise<WorkoutLaunch> => ({
    clients: await readLongList<WorkoutLaunchClient>(
      apiClient.get('workout-launch', { signal, totalTimeout: MINUTE }), // megabytes in a large practice
    ),
  }),
  meta: { longList: { name: 'clients', id: 'clientId' } },
  staleTime: MINUTE,
  shallow: true,
  structuralSharing: false, // comparing megabytes would block the page
  gcTime: Infinity, // lets a workout start at once from any page
}

/** All clients with their programs and results. A large answer: use it only where all of it is needed. */
export function useWorkoutLaunch({ enabled = true }: { enabled?: MaybeRefOrGetter<boolean> } = {}) {
  const query = useQuery({ ...LAUNCH, enabled: () => toValue(enabled) })
  return { ...query, data: computed(() => query.data.value && foreseeLaunch(query.data.value)) }
}

/**
 * Prefetches `workout-launch`, so that "Запись" opens at once and without a network. Checks for outdated
 * data at each change of the page.
 */
export function useLaunchAhead(enabled: MaybeRefOrGetter<boolean>, getPage: () => string): void {
  const fetchAhead = useFetchAhead()
  onScopeDispose(followPrograms(useQueryClient()))
  watch(
    [() => toValue(enabled), getPage],
    ([isEnabled]) => {
      if (isEnabled) fetchAhead({ ...LAUNCH, staleTime: 60 * MINUTE }).catch(() => undefined)
    },
    { immediate: true },
  )
}

/** The program's client in the cached `workout-launch` answer. Sends no request itself. */
export function useLaunchedCard(programId: MaybeRefOrGetter<string | null | undefined>) {
  const { data: launch, dataUpdatedAt } = useQuery({ ...LAUNCH, enabled: false })
  const data = computed(() =>
    launch.value?.clients.find(({ program }) => program.id === toValue(programId)),
  )
  return { data, dataUpdatedAt }
}
