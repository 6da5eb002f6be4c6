import { computed, toValue, type MaybeRefOrGetter } from 'vue'

import { useStoredDayResults } from './queries'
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
  const query = useStoredDayResults(scope, programId, dayId)
  const queue = useQueue()
  const data = computed((): readonly ShownResult[] | undefined => {
    const writes = findWritesOfDay(queue.value, scope.name, toValue(programId), toValue(dayId))
    const isKnown = query.data.value !== undefined || writes.length > 0
    return isKnown ? withQueued(query.data.value ?? [], writes) : undefined
  })
  return { ...query, data }
}
