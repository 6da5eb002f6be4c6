import { useQuery } from '@tanstack/vue-query'
import { computed, toValue, type MaybeRefOrGetter } from 'vue'

import { workoutsApi } from './api'
import type { ShownResult } from './results/shownResult'
import { useQueue } from './results/useQueue'
import { findWritesOfDay, withQueued } from './results/withQueued'
import type { WorkoutScope } from './scope'

export { isUnsent, type QueueMark, type ShownResult } from './results/shownResult'

/**
 * The results of a training day on all dates, together with what still waits on this device. Where
 * the list can't be read, at least that is there.
 */
export function useDayResults(
  scope: WorkoutScope,
  programId: MaybeRefOrGetter<string>,
  dayId: MaybeRefOrGetter<string>,
) {
  const ids = computed(() => [toValue(programId), toValue(dayId)] as const)
  const query = useQuery(() => ({
    queryKey: scope.keys.dayResults(...ids.value),
    queryFn: () => workoutsApi(scope).getDayResults(...ids.value),
    enabled: ids.value.every((id) => id !== ''),
  }))
  const queue = useQueue()
  const data = computed((): readonly ShownResult[] | undefined => {
    const writes = findWritesOfDay(queue.value, scope.name, ...ids.value)
    const isKnown = query.data.value !== undefined || writes.length > 0
    return isKnown ? withQueued(query.data.value ?? [], writes) : undefined
  })
  return { ...query, data }
}
