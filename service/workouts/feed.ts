/*
 * Turns a client's results in one program into feed sessions. Results are grouped by date and
 * training day, each group goes through the day summary, and names, counts and deload data are
 * added. The time of the first record is returned beside the session, so that the caller can sort
 * by it without sending it.
 */
import type { WorkoutFeedSession } from '@/domain/workoutFeed'

import { groupBy } from '../groupBy'
import { fullName, type ClientRow } from '../people'
import type { ProgramRow } from '../programs/plan'
import { summarizeDay } from './daySummary'
import { isDone, type ResultRow } from './sessions'

/** Leaves out the files' addresses, since a feed only counts attachments. */
const withoutFiles = (): null => null

function describeSession(
  client: ClientRow,
  avatarUrl: string | null,
  program: ProgramRow,
  trainingDayId: string,
  recorded: readonly ResultRow[],
): Omit<WorkoutFeedSession, 'recordedDate'> {
  // Results can outlive their day in the plan; the session then gets a fixed label as the day's
  // name.
  const day = program.trainingDays.find(({ id }) => id === trainingDayId)
  const summary = summarizeDay(program, trainingDayId, recorded, withoutFiles)
  // The average RPE is rounded to two decimals below, so 23 / 3 becomes 7.67, while null stays
  // null.
  const { totalExercises, completedExercises, totalVolume, averageRpe } = summary
  // One result marked as a deload is enough to mark the whole workout, and the first such result
  // supplies the reason.
  const light = recorded.find(({ isDeload }) => isDeload)
  return {
    clientId: client.id,
    clientName: fullName(client),
    avatarUrl,
    programId: program.id,
    programName: program.name,
    trainingDayId,
    trainingDayName: day?.name ?? 'Удалённый день',
    totalExercises,
    completedExercises,
    doneCount: recorded.filter(isDone).length,
    skippedCount: recorded.filter((result) => !isDone(result)).length,
    partialCount: recorded.filter(({ status }) => status === 'PartiallyDone').length,
    substitutedCount: summary.substitutedExercises ?? null,
    averageRpe: averageRpe === null ? null : Math.round(averageRpe * 100) / 100,
    totalVolume,
    hasDeload: light !== undefined,
    deloadReasonId: light?.deloadReasonId ?? null,
    exercises: summary.exercises.map(({ attachmentCount }) => ({ attachmentCount })),
  }
}

/**
 * Compares the times as strings, which relies on all of them sharing one ISO format. The start
 * value '~' sorts after digits, so any record replaces it.
 */
const beginOf = (recorded: readonly ResultRow[]): string =>
  recorded.reduce((first, { createdOnUtc }) => (createdOnUtc < first ? createdOnUtc : first), '~')

/** Workouts with the time of their first record, by which feeds are sorted. */
export function listSessions(
  client: ClientRow,
  avatarUrl: string | null,
  program: ProgramRow,
  results: readonly ResultRow[],
): { begunAt: string; session: WorkoutFeedSession }[] {
  // The key is split at its space again below, so neither the date nor the day's id may contain
  // one. Two days trained on the same date give two sessions.
  const sessions = groupBy(
    results,
    ({ trainingDayId, recordedDate }) => `${recordedDate} ${trainingDayId}`,
  )
  return [...sessions].map(([key, recorded]) => {
    const [recordedDate = '', trainingDayId = ''] = key.split(' ')
    const session = describeSession(client, avatarUrl, program, trainingDayId, recorded)
    return { begunAt: beginOf(recorded), session: { ...session, recordedDate } }
  })
}
