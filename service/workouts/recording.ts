/*
 * Turns a partial write into a new result row without storing it. The exercise is settled first,
 * then the sent fields are merged over the former row, the sets are checked and marked for
 * records, and the status is worked out last from the finished sets. The former row isn't
 * modified, so a caller can still compare it with the outcome.
 */
import type {
  DeloadReason,
  WorkoutAttachmentKey,
  WorkoutResultStatus,
  WorkoutSet,
} from '@/domain/workout'

import { problem } from '../api/http'
import type { ProgramRow } from '../programs/plan'
import { chooseExercise, type Choice, type Place, type Substitution } from './choice'
import { checkMeasures } from './measures'
import { resultsOfExercise } from './results'
import { markRecords, type Bests, type ResultRow, type StoredSet } from './sessions'

/** The body of a write. Missing fields stay unchanged, null removes the value. */
export interface Recording extends Substitution {
  status?: number
  sets?: WorkoutSet[]
  note?: string | null
  isDeload?: boolean
  deloadReasonId?: DeloadReason | null
  substitutionReason?: string | null
}

const STATUSES: Readonly<Record<number, WorkoutResultStatus>> = {
  1: 'Completed',
  2: 'PartiallyDone',
  3: 'Skipped',
  4: 'Substituted',
}

function withoutNulls(set: WorkoutSet): StoredSet {
  const given = Object.entries(set).filter(([, value]) => value !== null)
  return { ...Object.fromEntries(given), setNumber: set.setNumber }
}

/**
 * The order of the tests decides. A skip counts only while there are no sets, a substitution
 * outranks the rest, and what is left becomes 'Completed' unless partly done. Code 3 sent with two
 * sets therefore gives 'Completed'.
 */
function statusAfter(
  former: ResultRow,
  sets: readonly StoredSet[],
  isSubstituted: boolean,
  code?: number,
): WorkoutResultStatus {
  const status = code === undefined ? former.status : STATUSES[code]
  if (status === 'Skipped' && sets.length === 0) return 'Skipped'
  if (isSubstituted) return 'Substituted'
  return status === 'PartiallyDone' ? status : 'Completed'
}

/**
 * Leaves the row itself out, so a corrected result isn't measured against its own old sets. Other
 * results of the same date do count.
 */
function earlierBests(program: ProgramRow, { id, exerciseId, recordedDate }: ResultRow): Bests {
  return resultsOfExercise(program, exerciseId)
    .filter((result) => result.id !== id && result.recordedDate <= recordedDate)
    .reduce<Bests>((bests, { sets }) => markRecords(sets, bests).bests, {})
}

/** A changed replacement drops the former one's reason. */
function reasonFor(former: ResultRow, recording: Recording, choice: Choice | undefined) {
  // The default applies only to a missing field. A sent null or blank text removes the reason, or
  // leads to the 400 if an exercise is chosen.
  const { substitutionReason = choice ? null : former.substitutionReason } = recording
  const reason = substitutionReason?.trim()
  if (choice && !reason) throw problem(400, { detail: 'Укажите причину замены упражнения' })
  return reason
}

export function applyRecording(former: ResultRow, recording: Recording, place: Place): ResultRow {
  const { status, sets, note, isDeload, deloadReasonId } = recording
  const choice = chooseExercise(recording, place, former.exerciseId)
  const isSubstituted = choice
    ? choice.exerciseId !== place.planned?.exerciseId
    : former.status === 'Substituted'
  // `adHocSource` is cleared before the choice is spread, so a former source survives only if no
  // new choice is made.
  const next: ResultRow = {
    ...former,
    ...(choice && { adHocSource: undefined, ...choice }),
    ...(sets && { sets: sets.map(withoutNulls) }),
    ...(note !== undefined && { note: note || undefined }),
    ...(isDeload !== undefined && { isDeload: isDeload || undefined }),
    ...(deloadReasonId !== undefined && { deloadReasonId: deloadReasonId ?? undefined }),
    substitutionReason: isSubstituted ? reasonFor(former, recording, choice) : undefined,
  }
  checkMeasures(next.sets, next.exerciseId)
  if (sets) next.sets = markRecords(next.sets, earlierBests(place.program, next)).sets
  return { ...next, status: statusAfter(former, next.sets, isSubstituted, status) }
}

/** Adds the file unless the result has it already. */
export function attach(
  result: ResultRow,
  uploaded: readonly WorkoutAttachmentKey[],
  createId: () => string,
): ResultRow {
  const attachments = [...(result.attachments ?? [])]
  // The check sees the growing list, so a key repeated within one upload is added once.
  for (const { storageKey, setNumber = null } of uploaded) {
    if (attachments.some((attachment) => attachment.storageKey === storageKey)) continue
    attachments.push({ id: createId(), storageKey, setNumber })
  }
  return attachments.length > 0 ? { ...result, attachments } : result
}
