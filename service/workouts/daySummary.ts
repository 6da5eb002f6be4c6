/*
 * Computes the figures of one workout: counts, volume, average RPE and a description of each
 * result. The caller passes the results of a single date. Volume and RPE come from the results
 * that count as done, while the list contains the others as well. The list follows the order of
 * the plan, whatever order the results arrive in.
 */
import { SetFeedbackMode, type WorkoutDaySummary } from '@/domain/workout'

import { exercises, findSystemExercise, type FileUrl } from '../exercises/library'
import { countExercisesOn } from '../programs/pastPlans'
import type { ProgramRow } from '../programs/plan'
import { typeOf } from './measures'
import { describeResult } from './results'
import { isDone, type ResultRow, type StoredSet } from './sessions'

export const nameOf = (exerciseId: string): string =>
  (exercises.get(exerciseId) ?? findSystemExercise(exerciseId))?.name ?? ''

/**
 * A set that lacks weight or reps adds 0: weight 50 with 8 reps gives 400, 8 reps without a weight
 * give 0.
 */
const volumeOf = ({ weight, reps }: StoredSet): number => (weight ?? 0) * (reps ?? 0)

/**
 * Sets without an RPE or with simple feedback don't affect the average: 7, 8 and an unrated set
 * give 7.5. Without rated sets the answer is null, which also keeps reduce from throwing on an
 * empty array.
 */
function averageRpe(sets: readonly StoredSet[]): number | null {
  const rated = sets.flatMap(({ rpe, feedbackModeId }) =>
    rpe && feedbackModeId !== SetFeedbackMode.Simple ? rpe : [],
  )
  return rated.length > 0 ? rated.reduce((sum, rpe) => sum + rpe) / rated.length : null
}

/** A training day's results on one date, in the order of its exercises. */
export function summarizeDay(
  program: ProgramRow,
  dayId: string,
  recorded: readonly ResultRow[],
  fileUrl: FileUrl,
): WorkoutDaySummary {
  const planned = program.trainingDays.find(({ id }) => id === dayId)?.exercises ?? []
  const former = program.formerExercises ?? []
  const placeOf = ({ exerciseEntryId }: ResultRow): number => {
    // An entry that the day no longer has yields -1, which would sort first; the list's length
    // puts it last instead.
    const place = planned.findIndex(({ id }) => id === exerciseEntryId)
    return place < 0 ? planned.length : place
  }
  const [first] = recorded
  // Asks for the number of exercises on the workout's date, as the plan may have changed since.
  // The total is never below the number of results: 4 planned and 5 recorded give 5.
  const plannedCount = first ? countExercisesOn(program, dayId, first.recordedDate) : planned.length
  const done = recorded.filter(isDone)
  const sets = done.flatMap((result) => result.sets)
  return {
    totalExercises: Math.max(plannedCount, recorded.length),
    completedExercises: done.length,
    substitutedExercises: recorded.filter(({ status }) => status === 'Substituted').length,
    totalVolume: sets.reduce((sum, set) => sum + volumeOf(set), 0),
    averageRpe: averageRpe(sets),
    exercises: recorded
      .toSorted((a, b) => placeOf(a) - placeOf(b))
      .map((row) => {
        // Deleted exercises are searched too, so a result keeps its original exercise. If neither
        // list has the entry, the exercise of the result itself takes that role.
        const entry = [...planned, ...former].find(({ id }) => id === row.exerciseEntryId)
        const originalExerciseId = entry?.exerciseId ?? row.exerciseId
        const { id, recordedDate: _, ...result } = describeResult(row, originalExerciseId, fileUrl)
        return {
          ...result,
          workoutResultId: id,
          exerciseName: nameOf(originalExerciseId),
          exerciseTypeId: typeOf(originalExerciseId),
          originalExerciseId,
          attachmentCount: result.attachments.length,
        }
      }),
  }
}
