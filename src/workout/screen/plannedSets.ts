import { ExerciseType, rowOfType } from '@/domain/exercise'
import {
  isCardioType,
  isSetRecorded,
  isStrengthType,
  planSet,
  planSets,
  type PlannedSet,
} from '@/domain/prescription'
import type { ProgramDayEntry } from '@/domain/program'
import { emptySet, type WorkoutSet } from '@/domain/workout'

const countReps = ({ repsMax, repsMin }: PlannedSet): number | null => repsMax ?? repsMin

const MEASURES: Readonly<Record<ExerciseType, (planned: PlannedSet) => Partial<WorkoutSet>>> = {
  [ExerciseType.Strength]: (planned) => {
    const { weight, rpe, rir } = planned
    return { weight, reps: countReps(planned), rpe, rir }
  },
  [ExerciseType.Cardio]: ({ durationSeconds, distanceMeters }) => ({
    durationSeconds,
    distanceMeters,
  }),
  [ExerciseType.Mobility]: (planned) => {
    const { holdSeconds } = planned
    return holdSeconds === null ? { reps: countReps(planned) } : { holdSeconds }
  },
}

/** The values of a set that was done as planned. */
const measure = (entry: ProgramDayEntry, planned: PlannedSet): Partial<WorkoutSet> =>
  rowOfType(MEASURES, entry.exerciseTypeId)(planned)

/** The sets of an exercise done exactly as prescribed. */
export const buildSetsFromPrescription = (entry: ProgramDayEntry): WorkoutSet[] =>
  planSets(entry).map((planned) => ({
    ...emptySet(planned.setNumber),
    ...measure(entry, planned),
  }))

/** Whether a set was done, beside others with a result. A typed pulse or effort says so, too. */
export const isSetDone = ({ exerciseTypeId }: ProgramDayEntry, set: WorkoutSet): boolean =>
  isSetRecorded(set) ||
  (isCardioType(exerciseTypeId) && [set.avgHr, set.maxHr, set.rpe].some(Boolean))

/**
 * The sets to record from the card: those with a result. If none has one, strength sets keep only their
 * weights, and sets of other types get the prescribed values.
 */
export function listDoneSets(entry: ProgramDayEntry, shown: readonly WorkoutSet[]): WorkoutSet[] {
  if (shown.some(isSetRecorded)) return shown.filter((set) => isSetDone(entry, set))
  return shown.map((set) =>
    isStrengthType(entry.exerciseTypeId)
      ? { ...set, weight: set.weight || null, reps: null }
      : { ...set, ...measure(entry, planSet(entry, set.setNumber)) },
  )
}
