import type { ProgramDayEntry } from '@/domain/program'
import {
  SetFeedbackMode,
  type RecordedSet,
  type SubstitutionSelection,
  type WorkoutResultChange,
  type WorkoutSet,
} from '@/domain/workout'

import type { ShownResult } from '../dayResults'
import type { EnteredCorrection } from '../drafts/content'
import { versionOf } from '../results/shownResult'
import { findAlternative } from './effectiveEntry'

/** Keeps only the fields that people fill in; the service computes others, such as personal records. */
const toEntered = ({ feedbackModeId, ...set }: RecordedSet): WorkoutSet => ({
  setNumber: set.setNumber,
  weight: set.weight,
  reps: set.reps,
  rpe: feedbackModeId === SetFeedbackMode.Simple ? null : set.rpe,
  rir: feedbackModeId === SetFeedbackMode.Simple ? null : set.rir,
  durationSeconds: set.durationSeconds,
  avgHr: set.avgHr,
  maxHr: set.maxHr,
  distanceMeters: set.distanceMeters,
  holdSeconds: set.holdSeconds,
  difficulty: set.difficulty,
})

/** The initial field values of a correction. */
export function toCorrection(exercise: ProgramDayEntry, result: ShownResult): EnteredCorrection {
  const { sets, note, performedExercise, substitutionReason } = result
  return {
    version: versionOf(result),
    sets: sets.map(toEntered),
    videos: [],
    note: note ?? '',
    substitution: performedExercise && {
      allowedSubstitutionId: findAlternative(exercise, performedExercise)?.id,
      substitutionReason: substitutionReason?.trim() ?? '',
      performedExercise,
    },
  }
}

/** Leaves out `allowedSubstitutionId`: the trainer may have made the exercise an alternative since. */
const identify = (substitution: SubstitutionSelection | null): string =>
  JSON.stringify([substitution?.performedExercise.exerciseId, substitution?.substitutionReason])

/** Includes the replacement only if it or its reason was changed, and no sets if there are none. */
export function toChange(
  exercise: ProgramDayEntry,
  result: ShownResult,
  { version, sets, videos, note, substitution }: EnteredCorrection,
): WorkoutResultChange {
  const { substitution: former } = toCorrection(exercise, result)
  const isReplacedAnew = identify(substitution) !== identify(former)
  return {
    version,
    ...(sets.length > 0 && { sets }),
    note,
    ...(videos.length > 0 && { newVideos: videos }),
    ...(isReplacedAnew && { substitution }),
  }
}
