import { useQuery, type QueryClient } from '@tanstack/vue-query'
import { computed } from 'vue'

import { useWrite } from '@/core/queryHooks'
import { onboarding } from '@/core/queryKeys/onboarding'

import { onboardingApi } from './checklist/api'
import { buildOnboardingPhases, pickNextOnboardingStep } from './checklist/steps'

const PROGRESS = {
  queryKey: onboarding.progress(),
  queryFn: ({ signal }: { signal: AbortSignal }) => onboardingApi.getProgress(signal),
}

/** Whether the dashboard shows the checklist; loads the progress if needed. */
export const hasChecklist = async (queryClient: QueryClient): Promise<boolean> => {
  const { isCompleted } = await queryClient.ensureQueryData(PROGRESS)
  return !isCompleted
}

/** A new trainer's progress in the checklist. Everything that the trainer saves reloads it. */
export function useOnboardingProgress() {
  const query = useQuery({
    ...PROGRESS,
    refetchOnWindowFocus: 'always', // a step may have been completed in another tab
  })
  return {
    query,
    phases: computed(() => buildOnboardingPhases(query.data.value)),
    nextStep: computed(() => pickNextOnboardingStep(query.data.value)),
    progressPercent: computed(() => query.data.value?.progressPercent ?? 0),
    /** False until loaded, since the list may have been dismissed. */
    isShown: computed(() => query.data.value?.isCompleted === false),
  }
}

export const useArchiveOnboarding = () =>
  useWrite({
    write: onboardingApi.complete,
    wasDone: async () => (await onboardingApi.getProgress()).isCompleted,
    listStale: () => [onboarding.progress()],
  })
