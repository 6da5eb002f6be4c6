/*
 * Ties the values of a set to the type of its exercise. One table lists the measures foreign to
 * each type; it is used to refuse entered sets that contain them and to blank them in sets derived
 * from the plan. Those derived sets follow the work prescribed for the exercise that was really
 * done, as if it had been carried out exactly.
 */
import { EXERCISE_TYPE_LABELS, ExerciseType } from '@/domain/exercise'
import { defaultWorkForType, planSets } from '@/domain/prescription'
import type { WorkoutSet } from '@/domain/workout'

import { problem } from '../api/http'
import { exercises, findSystemExercise } from '../exercises/library'
import type { PlannedExercise, PlannedWork } from '../programs/plan'
import type { Substitution } from './choice'
import type { StoredSet } from './sessions'

type Measure = Exclude<keyof WorkoutSet, 'setNumber' | 'feedbackModeId'>

/** Fields that belong to other exercise types only. */
const FOREIGN_MEASURES: Readonly<Record<ExerciseType, readonly Measure[]>> = {
  [ExerciseType.Strength]: ['durationSeconds', 'distanceMeters', 'avgHr', 'maxHr', 'holdSeconds'],
  [ExerciseType.Cardio]: ['weight', 'reps', 'holdSeconds'],
  [ExerciseType.Mobility]: ['weight', 'durationSeconds', 'distanceMeters', 'avgHr', 'maxHr'],
}

/**
 * Trainers' exercises are searched before system ones. An id found in neither counts as strength,
 * so callers get a type in any case.
 */
export function typeOf(exerciseId: string): ExerciseType {
  const exercise = exercises.get(exerciseId) ?? findSystemExercise(exerciseId)
  return exercise?.exerciseTypeId ?? ExerciseType.Strength
}

export function checkMeasures(sets: readonly StoredSet[], exerciseId: string): void {
  const type = typeOf(exerciseId)
  // Tests whether a value is truthy, so null and 0 pass: a strength set with durationSeconds 0 is
  // accepted, one with 30 is refused.
  if (!sets.some((set) => FOREIGN_MEASURES[type].some((measure) => set[measure]))) return
  const detail = `Подходы другого типа, чем упражнение (${EXERCISE_TYPE_LABELS[type].toLowerCase()})`
  throw problem(400, { detail })
}

/** The prescription of the exercise that was done, which may be an alternative. */
function workOf(planned: PlannedExercise, recording: Substitution) {
  const alternative = planned.alternatives.find(({ id }) => id === recording.allowedSubstitutionId)
  const chosen = recording.adHocExerciseId ?? recording.adHocSystemExerciseId
  // An approved alternative takes precedence over a free replacement, and that over the planned
  // exercise.
  const type = typeOf(alternative?.exerciseId ?? chosen ?? planned.exerciseId)
  // The planned work fits a replacement only if the types match; cardio instead of strength gets
  // the defaults for cardio. An alternative's ownWork overrides either.
  const isAlike = type === typeOf(planned.exerciseId)
  const work: PlannedWork = isAlike ? planned : defaultWorkForType(type)
  return { type, ...(alternative?.ownWork ?? work) }
}

/** Results that equal the prescription. */
export function prescribedSets(planned: PlannedExercise, recording: Substitution): WorkoutSet[] {
  const { type, ...work } = workOf(planned, recording)
  // Spread last below, so these nulls win over planned values: a strength result gets no
  // holdSeconds even if the plan has some.
  const nothing = Object.fromEntries(FOREIGN_MEASURES[type].map((measure) => [measure, null]))
  // A range of reps counts at its upper end: 8 to 12 gives 12, a lone minimum of 8 gives 8. Heart
  // rates and difficulty aren't derived from the plan and stay null.
  return planSets(work).map((set, index): WorkoutSet => ({
    setNumber: index + 1,
    weight: set.weight,
    reps: set.repsMax ?? set.repsMin,
    rpe: set.rpe,
    rir: set.rir,
    durationSeconds: set.durationSeconds,
    distanceMeters: set.distanceMeters,
    holdSeconds: set.holdSeconds,
    avgHr: null,
    maxHr: null,
    difficulty: null,
    ...nothing,
  }))
}
