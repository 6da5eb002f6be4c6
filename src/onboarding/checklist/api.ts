import { apiClient, readJson, readVoid } from '@/core/http'
import type { OnboardingProgress } from '@/domain/onboarding'

/** Apart from the links: every trainer's first page loads this. */
export const onboardingApi = {
  getProgress: (signal?: AbortSignal): Promise<OnboardingProgress> =>
    readJson(apiClient.get('onboarding/progress', { signal })),

  complete: (): Promise<void> => readVoid(apiClient.post('onboarding/complete')),
}
