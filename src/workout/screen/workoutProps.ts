import type { LocalDate } from '@/core/dates'
import type { AssignedProgram, Mesocycle, TrainingDay } from '@/domain/program'

import type { WorkoutScope } from '../scope'

/** The fields of a program that a workout needs. */
export type WorkoutProgram = Pick<
  Mesocycle,
  'id' | 'name' | 'clientFeedbackModeId' | 'workoutDeloads'
> &
  Partial<
    Pick<
      AssignedProgram,
      | 'clientId'
      | 'trainerComments'
      | 'allowClientAdHocSubstitutions'
      | 'clientAdHocSubstitutionFeatureAvailable'
    >
  >

export type WorkoutDay = Pick<TrainingDay, 'id' | 'name' | 'exercises'>

/** A training day on one date, and who records it. */
export interface WorkoutProps {
  scope: WorkoutScope
  program: WorkoutProgram
  day: WorkoutDay
  date: LocalDate
  /**
   * Set while `date` is only assumed; resolves to the right one. Until then nothing may be stored or sent
   * under `date`.
   */
  learnDate?: () => Promise<LocalDate>
  /** The athlete's time zone; by default the device's. Missing for a trainer until the client is loaded. */
  timeZone?: string
}
