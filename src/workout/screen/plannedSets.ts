import {
  isCardioType,
  isMobilityType,
  isSetRecorded,
  isStrengthType,
  planSet,
  planSets,
  type PlannedSet,
} from '@/domain/prescription'
import type { ProgramDayEntry } from '@/domain/program'
import { emptySet, type WorkoutSet } from '@/domain/workout'

/** What a set measures when it was done as planned. */
function measure(entry: ProgramDayEntry, planned: PlannedSet): Partial<WorkoutSet> {
  const { durationSeconds, distanceMeters, holdSeconds, weight, rpe, rir } = planned
  const reps = planned.repsMax ?? planned.repsMin
  if (isCardioType(entry.exerciseTypeId)) return { durationSeconds, distanceMeters }
  if (isMobilityType(entry.exerciseTypeId)) return holdSeconds === null ? { reps } : { holdSeconds }
  return { weight, reps, rpe, rir }
}

/** The sets of an exercise that was done as planned. */
export const buildSetsFromPrescription = (entry: ProgramDayEntry): WorkoutSet[] =>
  planSets(entry).map((planned) => ({
    ...emptySet(planned.setNumber),
    ...measure(entry, planned),
  }))

/**
 * The sets that were done, by what the card showed. Without a single result all of them were done as
 * they stood there: strength sets have the plan in their fields, for the others it stands above them.
 */
export function listDoneSets(entry: ProgramDayEntry, shown: readonly WorkoutSet[]): WorkoutSet[] {
  const recorded = shown.filter(isSetRecorded)
  if (recorded.length > 0) return recorded
  return shown.map((set) =>
    isStrengthType(entry.exerciseTypeId)
      ? { ...set, weight: set.weight || null, reps: null }
      : { ...set, ...measure(entry, planSet(entry, set.setNumber)) },
  )
}
