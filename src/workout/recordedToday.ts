import { computed, type Ref } from 'vue'

import { useToday } from '@/core/dates'
import { findWorkoutScope } from '@/core/workoutPaths'
import type { TodayWorkout } from '@/domain/clientHome'

import { isDayRecorded } from './dayRecorded'
import { useDayResults } from './dayResults'
import { describeWorkout } from './plannedWorkout'
import { useMyProgramDetail } from './queries'
import { readBody } from './results/queuedWrite'
import { useQueue } from './results/useQueue'
import { clientScope } from './scope'

/** A training day of which something waits on this device. */
interface QueuedDay {
  programId: string
  dayId: string
  toldAt: number
}

export interface RecordedToday {
  workout: TodayWorkout
  /** Not everything was skipped. */
  isTrained: boolean
}

/**
 * The workout that the client has recorded today, for as long as the service has not told of the day
 * since. Undefined when it knows as much as this device.
 */
export function useRecordedToday(toldAt: Ref<number>) {
  const { today } = useToday()
  const queue = useQueue()

  const queuedDay = computed<QueuedDay | undefined>((former) => {
    const [latest] = queue.value
      .filter(({ path }) => findWorkoutScope(path) === 'client')
      .filter((op) => readBody(op).recordedDate === today.value)
      .sort((a, b) => b.capturedAt.localeCompare(a.capturedAt))
    // What has just arrived is not in the last answer yet.
    if (!latest) return former?.toldAt === toldAt.value ? former : undefined
    const { programId = '', trainingDayId: dayId = '' } = readBody(latest)
    return { programId, dayId, toldAt: toldAt.value }
  })
  const programId = computed(() => queuedDay.value?.programId ?? '')
  const dayId = computed(() => queuedDay.value?.dayId ?? '')
  const { data: program } = useMyProgramDetail(programId)
  const { data: results } = useDayResults(clientScope, programId, dayId)

  return computed((): RecordedToday | undefined => {
    const day = program.value?.trainingDays.find(({ id }) => id === dayId.value)
    if (!program.value || !day || !results.value) return undefined
    const ofToday = results.value.filter(({ recordedDate }) => recordedDate === today.value)
    return {
      workout: describeWorkout(
        program.value,
        day,
        isDayRecorded(day.exercises, ofToday, today.value),
      ),
      isTrained: ofToday.some(({ status }) => status !== 'Skipped'),
    }
  })
}
