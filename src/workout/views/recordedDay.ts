import type { ExerciseType } from '@/domain/exercise'
import { isStrengthType } from '@/domain/prescription'
import type { ProgramDayEntry } from '@/domain/program'
import { sumVolume } from '@/domain/volume'
import {
  isDone,
  SetFeedbackMode,
  type RecordedSet,
  type WorkoutDaySummary,
  type WorkoutDaySummaryExercise,
} from '@/domain/workout'

import type { QueueMark, ShownResult } from '../results/shownResult'

export interface RecordedExercise extends Omit<WorkoutDaySummaryExercise, 'exerciseTypeId'> {
  /** Null for an exercise removed from the program, whose type is no longer known. */
  exerciseTypeId: ExerciseType | null
  queued?: QueueMark
}

/** The results of a training day on one date. */
export interface RecordedDay extends Omit<WorkoutDaySummary, 'exercises'> {
  exercises: RecordedExercise[]
}

/** Distinct dates, latest first. */
export const listDates = (
  results: readonly ShownResult[],
  others: readonly string[] = [],
): string[] =>
  [...new Set([...results.map(({ recordedDate }) => recordedDate), ...others])].sort((a, b) =>
    b.localeCompare(a),
  )

/** The name of the exercise really done, which may be a replacement. */
export const nameOf = ({ performedExercise, exerciseName }: RecordedExercise): string =>
  performedExercise?.exerciseName ?? exerciseName

export const typeOf = ({
  performedExercise,
  exerciseTypeId,
}: RecordedExercise): ExerciseType | null => performedExercise?.exerciseTypeId ?? exerciseTypeId

/** The replaced exercise; null also when it was removed from the program and its name is unknown. */
export function replacedNameOf(exercise: RecordedExercise): string | null {
  const { exerciseName, exerciseTypeId, status } = exercise
  const isReplaced = status === 'Substituted' && nameOf(exercise) !== exerciseName
  return isReplaced && exerciseTypeId !== null ? exerciseName : null
}

/** Empty for skipped exercises, which may still hold sets entered before. */
export const setsOf = (exercise: RecordedExercise): readonly RecordedSet[] =>
  isDone(exercise) ? exercise.sets : []

const listLifts = (exercise: RecordedExercise): readonly RecordedSet[] =>
  isStrengthType(typeOf(exercise)) ? setsOf(exercise) : []

export const volumeOf = (exercise: RecordedExercise): number => sumVolume(listLifts(exercise))

/** Converts a result to the form used in day summaries, with names from the current program. */
export function toRecordedExercise(
  result: ShownResult,
  planned: readonly ProgramDayEntry[],
): RecordedExercise {
  const entry = planned.find(({ id }) => id === result.exerciseEntryId)
  return {
    ...result,
    workoutResultId: result.id,
    exerciseName: entry?.exerciseName ?? 'Упражнение из прежней версии программы',
    exerciseTypeId: entry?.exerciseTypeId ?? null,
    originalExerciseId: entry?.originalExerciseId ?? '',
    attachmentCount: result.attachments.length,
  }
}

function average(values: readonly number[]): number | null {
  return values.length > 0 ? values.reduce((sum, value) => sum + value) / values.length : null
}

function summarize(exercises: RecordedExercise[], plannedCount: number): RecordedDay {
  const rated = exercises
    .flatMap(setsOf)
    .filter(({ feedbackModeId }) => feedbackModeId !== SetFeedbackMode.Simple)
  return {
    exercises,
    totalExercises: Math.max(plannedCount, exercises.length),
    completedExercises: exercises.filter(isDone).length,
    substitutedExercises: exercises.filter(({ status }) => status === 'Substituted').length,
    totalVolume: sumVolume(exercises.flatMap(listLifts)),
    averageRpe: average(rated.flatMap(({ rpe }) => rpe ?? [])),
  }
}

/** Adds this device's newer results to the service's summary of a day, or builds a summary from them. */
export function completeDay(
  stored: WorkoutDaySummary | null | undefined,
  results: readonly ShownResult[],
  planned: readonly ProgramDayEntry[],
  isNews = ({ queued }: ShownResult): boolean => queued !== undefined,
): RecordedDay | null | undefined {
  const news = stored ? results.filter(isNews) : results
  if (news.length === 0) return stored
  const placeOf = ({ exerciseEntryId }: RecordedExercise): number => {
    const place = planned.findIndex(({ id }) => id === exerciseEntryId)
    return place < 0 ? planned.length : place
  }
  const known = stored?.exercises ?? []
  const changed = news.map((result): RecordedExercise => {
    const former = known.find(({ exerciseEntryId }) => exerciseEntryId === result.exerciseEntryId)
    return { ...toRecordedExercise(result, planned), ...former, ...result }
  })
  const isUnchanged = (exercise: RecordedExercise) =>
    changed.every(({ exerciseEntryId }) => exerciseEntryId !== exercise.exerciseEntryId)
  const exercises = [...known.filter(isUnchanged), ...changed]
  return summarize(
    exercises.sort((a, b) => placeOf(a) - placeOf(b)),
    stored?.totalExercises ?? planned.length, // the service knows what was planned on that date
  )
}
