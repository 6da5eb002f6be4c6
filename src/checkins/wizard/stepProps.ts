import type { CheckinForm, CheckinTemplateField } from '@/domain/checkin'

import type { CheckinEntry } from './useCheckinEntry'

/** What each step of the form gets. */
export interface StepProps {
  entry: CheckinEntry
  field: CheckinTemplateField
  form: CheckinForm
}
