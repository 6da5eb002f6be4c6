import type { LocalDate } from '@/core/dates'
import type { AssignedProgram, TrainingDay } from '@/domain/program'

import type { WorkoutScope } from '../scope'

/** A training day on one date. */
export interface WorkoutProps {
  scope: WorkoutScope
  program: AssignedProgram
  day: TrainingDay
  date: LocalDate
}
