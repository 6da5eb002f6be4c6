import type { CheckinForm, CheckinTemplateField } from '@/domain/checkin'

import type { CheckinEntry } from './useCheckinEntry'

/** Props of each step component. */
export interface StepProps {
  entry: CheckinEntry
  field: CheckinTemplateField
  form: CheckinForm
}
