/*
 * Holds the table of recorded results and answers what the rest of the service asks of it: whose
 * results they are, which training day is due, and how a row looks on a workout screen. A row
 * names its program but not its athlete, so questions about a person go through the programs
 * table. Rows are grouped by training day before the schedule is computed or a day is described.
 * Storage keys are turned into addresses only in that description.
 */
import { computeNextTrainingDay, type NextTrainingDay } from '@/domain/nextDay'
import { findPlannedDay } from '@/domain/plannedDay'
import type { PerformedExercise, WorkoutFeedback, WorkoutResult } from '@/domain/workout'

import { found } from '../api/http'
import { describeDetails, exercises, type FileUrl, findSystemExercise } from '../exercises/library'
import { groupBy } from '../groupBy'
import type { PlannedDay, ProgramRow } from '../programs/plan'
import { activeProgramOf, athleteIdOf, programs } from '../programs/programs'
import { table } from '../store'
import { fillSet, type ResultRow } from './sessions'

export const results = table<ResultRow>('workoutResults')

export function resultsOfProgram(programId: string): ResultRow[] {
  return results.filter((result) => result.programId === programId)
}

/** The athlete's results of an exercise in all programs. */
export function resultsOfExercise(program: ProgramRow, exerciseId: string): ResultRow[] {
  // Compares athletes and not programs, so earlier programs count towards the bests of a later
  // one. A result whose program is missing is left out.
  const isOfAthlete = (programId: string): boolean => {
    const other = programs.get(programId)
    return other !== undefined && athleteIdOf(other) === athleteIdOf(program)
  }
  return results.filter(
    (result) => result.exerciseId === exerciseId && isOfAthlete(result.programId),
  )
}

/** Deletes the program and its results. */
export function removeProgram(programId: string): void {
  // Rows left behind would stay in the table but belong to nobody, since the athlete is found
  // through the program.
  for (const { id } of resultsOfProgram(programId)) results.remove(id)
  programs.remove(programId)
}

/** The athlete's results from one date to another, both included, oldest first. */
export function resultsOfAthlete(athleteId: string, from: string, to: string): ResultRow[] {
  const ownPrograms = programs.filter((program) => athleteIdOf(program) === athleteId)
  const programIds = new Set(ownPrograms.map((program) => program.id))
  // The order is that of `createdOnUtc`, not of the training date: Monday's workout entered on
  // Wednesday comes after Tuesday's entered on Tuesday. The limits are compared as text, which
  // needs dates in year-month-day form.
  return results
    .filter(
      ({ programId, recordedDate }) =>
        programIds.has(programId) && recordedDate >= from && recordedDate <= to,
    )
    .sort((a, b) => a.createdOnUtc.localeCompare(b.createdOnUtc))
}

/** Reads all results at once, for lists of programs. */
export const resultsByProgram = (): Map<string, ResultRow[]> =>
  groupBy(results.rows.values(), ({ programId }) => programId)

/**
 * Keeps the order of the days and gives a day without results an empty list. Results of days that
 * aren't in `days` are dropped.
 */
function groupByDay<T extends { trainingDayId: string }>(
  days: readonly { id: string }[],
  results: readonly T[],
): { dayId: string; results: T[] }[] {
  return days.map(({ id }) => ({
    dayId: id,
    results: results.filter((result) => result.trainingDayId === id),
  }))
}

/**
 * A caller that has already read the program's results can pass them and spare another pass
 * through the table. Results of other programs must not be among them.
 */
export function nextDayOf(
  program: ProgramRow,
  recorded: readonly ResultRow[] = resultsOfProgram(program.id),
): NextTrainingDay<PlannedDay> {
  return computeNextTrainingDay(program.trainingDays, groupByDay(program.trainingDays, recorded))
}

export interface PlannedWorkout {
  program: ProgramRow
  day: PlannedDay
  alreadyRecordedToday: boolean
}

/** The training day recorded today, else the planned one. */
export function todaysWorkout(clientId: string, today: string): PlannedWorkout | null {
  const program = activeProgramOf(clientId, today)
  if (!program || program.duration.startDate > today) return null
  const recorded = resultsOfProgram(program.id)
  const recordedToday = recorded.filter((result) => result.recordedDate === today)
  // The last row of today decides if two days were recorded. With no row, or when the recorded day
  // has since been deleted, the lookup below finds nothing and the planned day is taken.
  const recordedDayId = recordedToday.at(-1)?.trainingDayId
  const day =
    program.trainingDays.find(({ id }) => id === recordedDayId) ??
    findPlannedDay(program, groupByDay(program.trainingDays, recorded), today)
  if (!day) return null
  // a partly recorded workout can be continued
  const recordedEntries = new Set(recordedToday.map((result) => result.exerciseEntryId))
  // With two of three exercises recorded, this is false and the workout can be continued; the
  // third makes it true. A day without exercises passes `every`, so the comparison of ids below is
  // also needed to keep an unrecorded day open.
  const isComplete = day.exercises.every(({ id }) => recordedEntries.has(id))
  return { program, day, alreadyRecordedToday: day.id === recordedDayId && isComplete }
}

function describePerformed(exerciseId: string): PerformedExercise | null {
  // The exercises table is asked first, and the system library only if the id isn't there. An id
  // unknown to both gives null instead of an error, so the rest of the result can still be shown.
  const own = exercises.get(exerciseId)
  const base = own ? undefined : findSystemExercise(exerciseId)
  if (own) {
    const { name, videoUrl, videoKey } = own
    return { exerciseId, exerciseName: name, ...describeDetails(own), videoUrl, videoKey }
  }
  if (!base) return null
  const { id: _, name, aliases: __, ...details } = base
  return { exerciseId, exerciseName: name, ...details, videoUrl: null, videoKey: null }
}

/**
 * A key without an address becomes an empty string, so the list keeps its length and order.
 */
export const describeFeedback = (
  { text, mediaUrls = [] }: WorkoutFeedback,
  fileUrl: FileUrl,
): WorkoutFeedback => ({ text, mediaUrls: mediaUrls.map((key) => fileUrl(key) ?? '') })

/** `plannedExerciseId` is the exercise in the program; the result may be of another one. */
export function describeResult(
  row: ResultRow,
  plannedExerciseId: string | undefined,
  fileUrl: FileUrl,
): WorkoutResult {
  // Missing optional fields become null, false or an empty list. `performedExercise` is filled
  // only if the row's exercise differs from the planned one, and an unknown planned exercise
  // counts as different. In attachments the storage key is replaced by an address.
  return {
    id: row.id,
    exerciseEntryId: row.exerciseEntryId,
    recordedDate: row.recordedDate,
    recordedBy: row.recordedBy,
    status: row.status,
    sets: row.sets.map(fillSet),
    note: row.note ?? null,
    feedback: row.feedback ? describeFeedback(row.feedback, fileUrl) : null,
    createdOnUtc: row.createdOnUtc,
    modifiedOnUtc: row.modifiedOnUtc ?? null,
    isDeload: row.isDeload ?? false,
    deloadReasonId: row.deloadReasonId ?? null,
    attachments: (row.attachments ?? []).map(({ storageKey, ...attachment }) => ({
      ...attachment,
      url: fileUrl(storageKey) ?? '',
    })),
    performedExercise:
      row.exerciseId === plannedExerciseId ? null : describePerformed(row.exerciseId),
    substitutionReason: row.substitutionReason ?? null,
    substitutionOrigin: row.adHocSource ? 'ClientAdHoc' : null,
    performedExerciseSource: row.adHocSource ?? null,
  }
}

type DayExercises = Pick<PlannedDay, 'id' | 'exercises'>

/** Results by training day, as workout screens read them. */
export function describeResultsByDay(
  days: readonly DayExercises[],
  recorded: readonly ResultRow[],
  fileUrl: FileUrl,
): { dayId: string; results: WorkoutResult[] }[] {
  // Maps each entry to its planned exercise across all the days. An entry that is no longer in
  // them gives undefined, so its exercise is described in full.
  const planned = new Map(
    days.flatMap((day) => day.exercises.map((exercise) => [exercise.id, exercise.exerciseId])),
  )
  return groupByDay(days, recorded).map(({ dayId, results }) => ({
    dayId,
    results: results.map((row) => describeResult(row, planned.get(row.exerciseEntryId), fileUrl)),
  }))
}

/** Includes deleted days, since a workout may have begun before the deletion. */
function findDay(
  { trainingDays, formerExercises = [] }: ProgramRow,
  dayId: string,
): DayExercises | undefined {
  // A deleted day is put together from its former exercises. If the day still exists, it wins, and
  // exercises removed from it are not added.
  const exercises = formerExercises.filter(({ trainingDayId }) => trainingDayId === dayId)
  const former = exercises.length > 0 ? { id: dayId, exercises } : undefined
  return trainingDays.find(({ id }) => id === dayId) ?? former
}

export function describeDayResults(
  program: ProgramRow,
  dayId: string,
  fileUrl: FileUrl,
): WorkoutResult[] {
  const day = found(findDay(program, dayId), 'Тренировочный день')
  // There is one day in the list, so the `flatMap` below only unwraps its group.
  const byDay = describeResultsByDay([day], resultsOfProgram(program.id), fileUrl)
  return byDay.flatMap(({ results }) => results)
}
