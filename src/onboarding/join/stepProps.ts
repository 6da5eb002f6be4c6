import type { PublicOnboardingForm } from '@/domain/onboarding'

import type { JoinForm } from './useJoinForm'

/** What each step gets. */
export interface StepProps {
  form: PublicOnboardingForm
  join: JoinForm
  /** By field. */
  errors: Readonly<Record<string, string | undefined>>
}
