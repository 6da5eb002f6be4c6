/*
 * Maps each exercise type to its background class; `Record` requires every type.
 */
import { ExerciseType } from '@/domain/exercise'

export const TYPE_SURFACES: Readonly<Record<ExerciseType, string>> = {
  [ExerciseType.Strength]: 'bg-strength',
  [ExerciseType.Cardio]: 'bg-cardio',
  [ExerciseType.Mobility]: 'bg-mobility',
}
