import { useQuery, type QueryClient } from '@tanstack/vue-query'
import { computed } from 'vue'

import { sendSurely } from '@/core/lostAnswers'
import { useWrite } from '@/core/queryHooks'
import { onboarding } from '@/core/queryKeys/onboarding'

import { onboardingApi } from './checklist/api'
import { buildOnboardingPhases, pickNextOnboardingStep } from './checklist/steps'

const PROGRESS = {
  queryKey: onboarding.progress(),
  queryFn: ({ signal }: { signal: AbortSignal }) => onboardingApi.getProgress(signal),
}

/** Whether the dashboard shows the checklist. */
export const hasChecklist = async (queryClient: QueryClient): Promise<boolean> => {
  const { isCompleted } = await queryClient.ensureQueryData(PROGRESS)
  return !isCompleted
}

/** How far a new trainer has come; every write of theirs has it read again. */
export function useOnboardingProgress() {
  const query = useQuery({
    ...PROGRESS,
    refetchOnWindowFocus: 'always', // the work may have been done in another tab
  })
  return {
    query,
    phases: computed(() => buildOnboardingPhases(query.data.value)),
    nextStep: computed(() => pickNextOnboardingStep(query.data.value)),
    progressPercent: computed(() => query.data.value?.progressPercent ?? 0),
    /** Without an answer nobody knows whether the list has been put away. */
    isShown: computed(() => query.data.value?.isCompleted === false),
  }
}

export const useArchiveOnboarding = () =>
  useWrite(
    () => sendSurely(onboardingApi.complete, onboardingApi.getProgress, (now) => now.isCompleted),
    () => [onboarding.progress()],
  )
