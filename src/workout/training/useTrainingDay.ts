import { computed } from 'vue'

import { joinQueries } from '@/core/joinQueries'
import { useMyTrainer } from '@/settings/myTrainer'

import { useDayResults } from '../dayResults'
import { useMyProgramDetail } from '../queries'
import { clientScope } from '../scope'

/** A day of the client's program with what was recorded of it; null when the program lacks it. */
export function useTrainingDay(programId: string, dayId: string) {
  const program = useMyProgramDetail(programId)
  const results = useDayResults(clientScope, programId, dayId)
  const trainer = useMyTrainer()

  const data = computed(() => {
    const { data, isError, fetchStatus } = program
    const day = data.value?.trainingDays.find(({ id }) => id === dayId)
    if (data.value && day) return { program: data.value, day, results: results.data.value ?? [] }
    // What is kept on the device may be older than the day.
    return data.value !== undefined && !isError.value && fetchStatus.value === 'idle'
      ? null
      : undefined
  })
  return joinQueries(data, [{ ...program, data }], [results, trainer])
}
