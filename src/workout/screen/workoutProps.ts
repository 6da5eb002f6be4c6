import type { LocalDate } from '@/core/dates'
import type { AssignedProgram, TrainingDay } from '@/domain/program'

import type { WorkoutScope } from '../scope'

/** What a workout has to know of its program. */
export type WorkoutProgram = Pick<
  AssignedProgram,
  | 'id'
  | 'name'
  | 'clientId'
  | 'clientFeedbackModeId'
  | 'trainerComments'
  | 'workoutDeloads'
  | 'allowClientAdHocSubstitutions'
  | 'clientAdHocSubstitutionFeatureAvailable'
>

/** A training day on one date. */
export interface WorkoutProps {
  scope: WorkoutScope
  program: WorkoutProgram
  day: TrainingDay
  date: LocalDate
  /** Where the athlete is; left out, where this device is. */
  timeZone?: string
}
