/*
 * Sums up finished mobility results for each prescribed exercise: when it was last done, on how
 * many days, and the last set's figures. Results must come oldest first, since the last element of
 * a group is taken as the latest.
 */
import type { MobilityComplianceItem } from '@/domain/exerciseProgress'

import { groupBy } from '../groupBy'
import { programs } from '../programs/programs'
import type { ResultRow } from '../workouts/sessions'
import { findExercise } from './exerciseDays'

/** The prescribed exercise, which may differ from the one that was done. */
function prescribedExercise({ programId, exerciseEntryId, exerciseId }: ResultRow): string {
  // If the program or its entry is gone, the exercise that was done stands in for the prescribed
  // one.
  const days = programs.get(programId)?.trainingDays ?? []
  const entry = days
    .flatMap(({ exercises }) => exercises)
    .find((planned) => planned.id === exerciseEntryId)
  return entry?.exerciseId ?? exerciseId
}

/** The exercise done last comes first. */
export function mobilityItems(results: readonly ResultRow[]): MobilityComplianceItem[] {
  // Sessions are counted as distinct dates, so two results on one day count once. The caller's
  // choice of results sets the period.
  const items = [...groupBy(results, prescribedExercise)].map(([originalExerciseId, done]) => {
    const last = done.at(-1)
    const lastSet = last?.sets.at(-1)
    const lastHoldSeconds = lastSet?.holdSeconds ?? null
    return {
      originalExerciseId,
      exerciseName: findExercise(originalExerciseId)?.name ?? '',
      lastPerformedOn: last?.recordedDate ?? '',
      sessionsLast30Days: new Set(done.map(({ recordedDate }) => recordedDate)).size,
      mode: lastHoldSeconds === null ? ('reps' as const) : ('hold' as const),
      lastHoldSeconds,
      lastReps: lastSet?.reps ?? null,
    }
  })
  return items.sort((a, b) => b.lastPerformedOn.localeCompare(a.lastPerformedOn))
}
