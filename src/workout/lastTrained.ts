import { toValue, type MaybeRefOrGetter } from 'vue'

import { isDone } from '@/domain/workout'

import { useProgramDaysStatus } from './queries'
import { useQueue } from './results/useQueue'
import { findWritesOfDay, withQueued } from './results/withQueued'

/** Tells when a day of the client's program was last trained, also what only this device knows. */
export function useLastTrained(programId: MaybeRefOrGetter<string>) {
  const { data: stored } = useProgramDaysStatus(programId)
  const queue = useQueue()

  return (dayId: string): string | null => {
    const writes = findWritesOfDay(queue.value, 'client', toValue(programId), dayId)
    const unsent = withQueued([], writes).filter(isDone)
    const known = stored.value?.find(({ trainingDayId }) => trainingDayId === dayId)
    const dates = [known?.lastCompletedDate ?? '', ...unsent.map((result) => result.recordedDate)]
    return dates.sort().at(-1) || null
  }
}
