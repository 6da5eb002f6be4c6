import { isCardioType, isMobilityType, planSet, planSets } from '@/domain/prescription'
import type { ProgramDayEntry } from '@/domain/program'
import { emptySet, type WorkoutSet } from '@/domain/workout'

/** The sets of an exercise that was done as planned, be it with more or fewer of them. */
export function buildSetsFromPrescription(
  entry: ProgramDayEntry,
  done?: readonly WorkoutSet[],
): WorkoutSet[] {
  const plan = done?.map(({ setNumber }) => planSet(entry, setNumber)) ?? planSets(entry)
  return plan.map((planned) => {
    const { setNumber, durationSeconds, distanceMeters, holdSeconds, weight, rpe, rir } = planned
    const empty = emptySet(setNumber)
    const reps = planned.repsMax ?? planned.repsMin
    if (isCardioType(entry.exerciseTypeId)) return { ...empty, durationSeconds, distanceMeters }
    if (isMobilityType(entry.exerciseTypeId)) {
      return holdSeconds === null ? { ...empty, reps } : { ...empty, holdSeconds }
    }
    return { ...empty, weight: weight ?? 0, reps: reps ?? 0, rpe, rir }
  })
}
