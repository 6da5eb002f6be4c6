import { computed } from 'vue'

import type { AssignedProgram, ClientFeedbackMode } from '@/domain/program'
import type { LaunchedProgram } from '@/domain/workoutLaunch'
import { useWorkoutLaunch } from '@/programs/launchQuery'
import { useKnownProgram } from '@/programs/queries'

import { useDayResults, type ShownResult } from '../dayResults'
import { trainerScope } from '../scope'

/** Guesses the client's feedback mode from the latest rated sets. */
const findFeedbackMode = (results: readonly ShownResult[]): ClientFeedbackMode | null =>
  results.flatMap(({ sets }) => sets).findLast((set) => set.feedbackModeId)?.feedbackModeId || null

/**
 * A client's program. Until it is loaded, and when that fails, its exercises come from the list behind the
 * page "Запись тренировки".
 */
export function useLaunchedWorkout(clientId: string, programId: string, dayId: string) {
  const query = useKnownProgram(programId)
  const results = useDayResults(trainerScope, programId, dayId)

  const isMissing = computed(() => query.isPaused.value || query.isError.value)
  const launch = useWorkoutLaunch({ enabled: isMissing })
  const clientName = computed(
    () => launch.data.value?.clients.find((card) => card.clientId === clientId)?.clientName,
  )

  const complete = (program: AssignedProgram | LaunchedProgram) => ({
    clientId,
    clientFeedbackModeId: findFeedbackMode(results.data.value ?? []),
    ...program,
  })
  const data = computed(() => query.data.value && complete(query.data.value))
  return { program: { ...query, data }, clientName }
}
