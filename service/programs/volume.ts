/*
 * Adds up the planned weekly sets for each muscle group, looking up every exercise's type and
 * muscles through `factsOf`.
 */
import { ExerciseType } from '@/domain/exercise'
import type { ProgramPlan } from '@/domain/program'
import { clampTimesPerWeek, isFrequencySchedule } from '@/domain/schedule'

import type { ExerciseFacts, PlannedDay } from './plan'

/** Planned sets a week by muscle group. Only strength exercises count. */
export function setsPerMuscleGroup(
  program: Pick<ProgramPlan, 'scheduleModeId'> & { trainingDays: readonly PlannedDay[] },
  factsOf: (exerciseId: string) => ExerciseFacts | undefined,
): Record<string, number> {
  const sets: Record<string, number> = {}
  for (const day of program.trainingDays) {
    const sessions = isFrequencySchedule(program) ? clampTimesPerWeek(day.timesPerWeek) : 1
    for (const { exerciseId, prescription } of day.exercises) {
      const facts = factsOf(exerciseId)
      // Also skips exercises without known facts.
      if (facts?.exerciseTypeId !== ExerciseType.Strength) continue
      for (const muscleGroup of facts.muscleGroupIds) {
        // Each muscle group gets the full number: 3 sets in a day done twice a week add 6 to every
        // group listed.
        sets[muscleGroup] = (sets[muscleGroup] ?? 0) + prescription.sets * sessions
      }
    }
  }
  return sets
}
