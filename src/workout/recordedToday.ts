/*
 * Picks the training day of the active program that was recorded last today. For each day the
 * loaded results are merged with its queued writes, cut down to today's date and given the time of
 * the latest one; the day with the latest time wins. All of it runs in one computed, so a new
 * result, a change in the queue or a new date gives a new answer.
 */
import { computed, type MaybeRefOrGetter } from 'vue'

import { useToday } from '@/core/dates'
import type { TodayWorkout } from '@/domain/clientHome'

import { isDayRecorded } from './dayRecorded'
import { describeWorkout } from './plannedWorkout'
import { useActiveProgramResults } from './queries'
import { useQueue } from './results/useQueue'
import { findWritesOfDay, withQueued } from './results/withQueued'

export interface RecordedToday {
  workout: TodayWorkout
  /** Not everything was skipped. */
  isTrained: boolean
}

/**
 * The workout of the running program that the client recorded last today, also what only this device
 * knows of it. Undefined when nothing is recorded.
 */
export function useRecordedToday(enabled: MaybeRefOrGetter<boolean>) {
  const { today } = useToday()
  const { program, results } = useActiveProgramResults(enabled)
  const queue = useQueue()

  return computed((): RecordedToday | undefined => {
    if (!program.value) return undefined
    const { id, trainingDays } = program.value
    const [latest] = trainingDays
      .map((day, index) => {
        const writes = findWritesOfDay(queue.value, 'client', id, day.id)
        // Results and training days match by index. A day that isn't loaded yet counts as empty,
        // so its queued writes alone can still bring it in.
        const recorded = withQueued(results.value[index]?.data ?? [], writes).filter(
          ({ recordedDate }) => recordedDate === today.value,
        )
        const times = recorded.map(({ createdOnUtc }) => createdOnUtc)
        // Times are compared as text, which works while they share one ISO format. A day without
        // records gets '' and is filtered out next.
        return { day, recorded, time: times.sort().at(-1) ?? '' }
      })
      .filter(({ recorded }) => recorded.length > 0)
      .sort((a, b) => b.time.localeCompare(a.time))
    if (!latest) return undefined
    const { day, recorded } = latest
    const isWhole = isDayRecorded(day.exercises, recorded, today.value)
    return {
      workout: describeWorkout(program.value, day, isWhole),
      isTrained: recorded.some(({ status }) => status !== 'Skipped'),
    }
  })
}
