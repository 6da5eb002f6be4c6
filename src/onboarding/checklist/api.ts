import { apiClient, readJson, readVoid } from '@/core/http'
import type { OnboardingProgress } from '@/domain/onboarding'

/** Separate from the API of public links, since every trainer's first page loads this file. */
export const onboardingApi = {
  getProgress: (signal?: AbortSignal): Promise<OnboardingProgress> =>
    readJson(apiClient.get('onboarding/progress', { signal })),

  complete: (): Promise<void> => readVoid(apiClient.post('onboarding/complete')),
}
