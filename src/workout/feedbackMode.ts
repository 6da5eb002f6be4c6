import type { ExerciseType } from '@/domain/exercise'
import { isMobilityType } from '@/domain/prescription'
import { ClientFeedbackMode } from '@/domain/program'
import { SetFeedbackMode, type WorkoutSet } from '@/domain/workout'

import type { EnteredSet } from './drafts/content'

/** Keeps the effort rating of the program's scale only and clears the values of the other scale. */
export function normalizeSetsForFeedbackMode(
  sets: readonly EnteredSet[],
  feedbackModeId: ClientFeedbackMode | null,
  exerciseTypeId: ExerciseType,
): WorkoutSet[] {
  const noNumbers = { rpe: null, rir: null }
  const rated = { ...noNumbers, feedbackModeId: SetFeedbackMode.Simple }
  const numbered = { difficulty: null, feedbackModeId: SetFeedbackMode.Advanced }
  const scale = feedbackModeId === ClientFeedbackMode.Advanced ? numbered : rated
  const changes = isMobilityType(exerciseTypeId) ? { ...noNumbers, difficulty: null } : scale
  return sets.map((set) => ({ ...set, ...changes, standsReady: undefined }))
}
