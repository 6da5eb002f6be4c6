/*
 * Lays the waiting writes over the results of a training day, so that a screen can show them
 * before they are sent. The writes are applied one after another, each to the outcome of those
 * before it, so their order matters and findWritesOfDay sorts them first. Arrays and results
 * passed in are not changed.
 */
import type { WorkoutResult } from '@/domain/workout'

import { findWorkoutScope, isRecordPath, type WorkoutScopeName } from '../paths'
import { readBody, readContent, readMark, statusAfter, type ResultWrite } from './queuedWrite'
import { isUnsent, unsentId, type ShownResult } from './shownResult'

const AS_PRESCRIBED = { performedExercise: null, substitutionReason: null }

type Place = Pick<
  WorkoutResult,
  'id' | 'exerciseEntryId' | 'recordedDate' | 'recordedBy' | 'createdOnUtc'
>

/**
 * A first write has no former result to build on, so it starts from these values. The type demands
 * a default for each field that Place does not supply.
 */
const NOTHING: Omit<WorkoutResult, keyof Place> = {
  ...AS_PRESCRIBED,
  status: 'Completed',
  sets: [],
  note: null,
  feedback: null,
  modifiedOnUtc: null,
  isDeload: false,
  deloadReasonId: null,
  attachments: [],
}

const isChange = ({ method }: ResultWrite): boolean => method === 'PUT'

function idOf(op: ResultWrite): string {
  if (op.serverId) return op.serverId
  // A correction names its result at the end of its path: a PUT to 'my/workout-results/stored'
  // gives 'stored'.
  return isChange(op) ? decodeURIComponent(op.path.split('/').at(-1) ?? '') : unsentId(op.opId)
}

/**
 * The results after the service has processed the write. Like the service, it ignores skips and
 * completions as planned for exercises that have a result.
 */
function withWrite(results: readonly ShownResult[], op: ResultWrite): readonly ShownResult[] {
  const { exerciseEntryId, recordedDate } = readBody(op)
  if (!exerciseEntryId || !recordedDate) return results
  const stored = results.find(
    (result) => result.exerciseEntryId === exerciseEntryId && result.recordedDate === recordedDate,
  )
  // Status and mark come after the content, so the content can't override them.
  const write = (former: WorkoutResult): ShownResult => ({
    ...former,
    ...readContent(op),
    status: statusAfter(op, former),
    queued: readMark(op),
  })
  if (!stored) {
    const { capturedAt: createdOnUtc } = op
    const place: Place = {
      id: idOf(op),
      exerciseEntryId,
      recordedDate,
      recordedBy: 'Локально',
      createdOnUtc,
    }
    return [...results, write({ ...NOTHING, ...place })]
  }
  if (!isChange(op) && !isRecordPath(op.path)) return results
  // A new record drops the former replacement unless its own content names one, while a correction
  // keeps it. The note and the videos stay in both cases unless overwritten.
  const former = {
    ...stored,
    ...(!isChange(op) && AS_PRESCRIBED),
    id: isUnsent(stored) ? idOf(op) : stored.id,
  }
  return results.map((result) => (result === stored ? write(former) : result))
}

/** The writes for a training day in the order of sending. */
export const findWritesOfDay = (
  ops: readonly ResultWrite[],
  scope: WorkoutScopeName,
  programId: string,
  dayId: string,
): ResultWrite[] =>
  ops
    .filter((op) => {
      const body = readBody(op)
      const isOfDay = body.programId === programId && body.trainingDayId === dayId
      // The filter has made a new array, so sorting leaves the caller's queue as it was.
      return isOfDay && findWorkoutScope(op.path) === scope
    })
    .sort((a, b) => a.capturedAt.localeCompare(b.capturedAt))

export const withQueued = (
  results: readonly WorkoutResult[],
  ops: readonly ResultWrite[],
): readonly ShownResult[] =>
  ops.reduce<readonly ShownResult[]>((all, op) => withWrite(all, op), results)
