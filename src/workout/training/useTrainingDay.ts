import { computed } from 'vue'

import { joinQueries } from '@/core/joinQueries'
import { useMyTrainer } from '@/settings/myTrainer'

import { useDayResults } from '../dayResults'
import { useMyProgramDetail } from '../queries'
import { clientScope } from '../scope'

/** A day of the client's program with its results; null when the program has no such day. */
export function useTrainingDay(programId: string, dayId: string) {
  const program = useMyProgramDetail(programId)
  const results = useDayResults(clientScope, programId, dayId)
  const trainer = useMyTrainer()

  const data = computed(() => {
    const { data, isError, fetchStatus } = program
    const day = data.value?.trainingDays.find(({ id }) => id === dayId)
    if (data.value && day) return { program: data.value, day, results: results.data.value ?? [] }
    // Cached data may be older than the training day: decide only after a successful request.
    return data.value !== undefined && !isError.value && fetchStatus.value === 'idle'
      ? null
      : undefined
  })
  return joinQueries(data, [{ ...program, data }], [results, trainer])
}
