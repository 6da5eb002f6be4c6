import { computed, toValue, type MaybeRefOrGetter } from 'vue'

import type { ProgramDayEntry } from '@/domain/program'

import { useDayResults, useKnownResults } from '../dayResults'
import { useDayDates, useDaySummary } from '../queries'
import type { WorkoutScope } from '../scope'
import { completeDay, listDates, type RecordedDay } from './recordedDay'

interface Day {
  programId: string
  dayId: string
  /** The day's exercises in the current program. */
  exercises: readonly ProgramDayEntry[]
}

export type UseRecordedDay = ReturnType<typeof useRecordedDays>['useDay']

/**
 * The results of a training day by date, latest first. Results stored on this device fill in for answers
 * that the service can't give at the moment.
 */
export function useRecordedDays(scope: WorkoutScope, day: () => Day) {
  const ids = [() => day().programId, () => day().dayId] as const
  const results = useDayResults(scope, ...ids)
  const { isRecordedSince } = useKnownResults(scope)
  const dates = useDayDates(scope, ...ids)

  const allDates = computed(() => {
    const isKnown = dates.data.value !== undefined || results.data.value !== undefined
    return isKnown ? listDates(results.data.value ?? [], dates.data.value) : undefined
  })

  function useDay(date: MaybeRefOrGetter<string | undefined>) {
    const summary = useDaySummary(scope, ...ids, date)
    const data = computed((): RecordedDay | null | undefined => {
      const ofDate = results.data.value?.filter((result) => result.recordedDate === toValue(date))
      const { programId, dayId, exercises } = day()
      return completeDay(summary.data.value, ofDate ?? [], exercises, (result) =>
        isRecordedSince([programId, dayId], summary.dataUpdatedAt.value, result),
      )
    })
    return { ...summary, data }
  }

  return { dates: { ...dates, data: allDates }, useDay }
}
