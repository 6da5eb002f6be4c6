import type { PublicOnboardingForm } from '@/domain/onboarding'

import type { JoinForm } from './useJoinForm'

/** Props of each step component. */
export interface StepProps {
  form: PublicOnboardingForm
  join: JoinForm
  /** Error messages by field. */
  errors: Readonly<Record<string, string | undefined>>
}
