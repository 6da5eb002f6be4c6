/*
 * Clears the ratings that a program's feedback mode doesn't use from entered sets and marks the
 * sets with the mode that applies.
 */
import type { ExerciseType } from '@/domain/exercise'
import { isMobilityType } from '@/domain/prescription'
import { ClientFeedbackMode } from '@/domain/program'
import { SetFeedbackMode } from '@/domain/workout'

import type { EnteredSet } from './drafts/enteredSet'

/** Keeps only the effort rating on the program's scale; mobility exercises have no rating. */
export function normalizeSetsForFeedbackMode(
  sets: readonly EnteredSet[],
  feedbackModeId: ClientFeedbackMode | null,
  exerciseTypeId: ExerciseType,
): EnteredSet[] {
  const noNumbers = { rpe: null, rir: null }
  const rated = { ...noNumbers, feedbackModeId: SetFeedbackMode.Simple }
  const numbered = { difficulty: null, feedbackModeId: SetFeedbackMode.Advanced }
  // Without a mode the simple scale applies, so numbers are dropped and the difficulty stays.
  const scale = feedbackModeId === ClientFeedbackMode.Advanced ? numbered : rated
  const changes = isMobilityType(exerciseTypeId) ? { ...noNumbers, difficulty: null } : scale
  // Spread last, the changes win over the set's own values; the sets passed in stay untouched.
  return sets.map((set) => ({ ...set, ...changes, standsReady: undefined, typed: undefined }))
}
