import type { LocalDate } from '@/core/dates'
import type { AssignedProgram, Mesocycle, TrainingDay } from '@/domain/program'

import type { WorkoutScope } from '../scope'

/** What a workout has to know of its program; that of a client tells more. */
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

/** A training day on one date. */
export interface WorkoutProps {
  scope: WorkoutScope
  program: WorkoutProgram
  day: WorkoutDay
  date: LocalDate
  /**
   * As long as the date is only assumed: gives the right one once it is known. Until then nothing may be
   * stored or sent under it.
   */
  learnDate?: () => Promise<LocalDate>
  /** Where the athlete is; left out, where this device is. */
  timeZone?: string
}
