import type {
  DeloadReason,
  WorkoutAttachmentKey,
  WorkoutResultStatus,
  WorkoutSet,
} from '@/domain/workout'

import { exercises, findSystemExercise } from '../exercises/library'
import type { PlannedExercise, PlannedWork, ProgramRow } from '../programs/plan'
import { programs } from '../programs/programs'
import { results } from './results'
import { markRecords, type Bests, type ResultRow, type StoredSet } from './sessions'

/** What a write tells of an exercise. What it leaves out stays as it is; null takes it away. */
export interface Recording {
  status?: number
  sets?: WorkoutSet[]
  note?: string | null
  isDeload?: boolean
  deloadReasonId?: DeloadReason | null
  allowedSubstitutionId?: string | null
  adHocExerciseId?: string | null
  adHocSystemExerciseId?: string | null
  performedExercise?: { exerciseId: string } | null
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

function exerciseDone(planned: PlannedExercise, recording: Recording, current: string): string {
  const { allowedSubstitutionId, adHocExerciseId, adHocSystemExerciseId } = recording
  const alternative = planned.alternatives.find(({ id }) => id === allowedSubstitutionId)
  const chosen = [
    alternative?.exerciseId,
    adHocExerciseId,
    adHocSystemExerciseId,
    recording.performedExercise?.exerciseId, // the alternative may be gone from the program by now
  ].find((id) => id && (exercises.get(id) ?? findSystemExercise(id)))
  return chosen ?? (allowedSubstitutionId === null ? planned.exerciseId : current)
}

function statusAfter(former: ResultRow, next: ResultRow, planned: PlannedExercise, code?: number) {
  const status = code === undefined ? former.status : STATUSES[code]
  if (status === 'Skipped' && next.sets.length === 0) return 'Skipped'
  if (next.exerciseId !== planned.exerciseId) return 'Substituted'
  return status === 'PartiallyDone' ? status : 'Completed'
}

/** All that the same athlete did of an exercise before. */
function earlierBests(program: ProgramRow, { id, exerciseId, recordedDate }: ResultRow): Bests {
  const { clientId, trainerId } = program
  const isOfAthlete = (programId: string): boolean => {
    const other = programs.get(programId)
    return other?.clientId === clientId && (clientId !== null || other.trainerId === trainerId)
  }
  return results
    .filter(
      (result) =>
        result.exerciseId === exerciseId &&
        result.id !== id &&
        result.recordedDate <= recordedDate &&
        isOfAthlete(result.programId),
    )
    .reduce<Bests>((bests, { sets }) => markRecords(sets, bests).bests, {})
}

export function applyRecording(
  former: ResultRow,
  recording: Recording,
  program: ProgramRow,
  planned: PlannedExercise,
): ResultRow {
  const { status, sets, note, isDeload, deloadReasonId, substitutionReason } = recording
  const next: ResultRow = {
    ...former,
    exerciseId: exerciseDone(planned, recording, former.exerciseId),
    ...(sets && { sets: sets.map(withoutNulls) }),
    ...(note !== undefined && { note: note || undefined }),
    ...(isDeload !== undefined && { isDeload: isDeload || undefined }),
    ...(deloadReasonId !== undefined && { deloadReasonId: deloadReasonId ?? undefined }),
    ...(substitutionReason !== undefined && {
      substitutionReason: substitutionReason ?? undefined,
    }),
  }
  if (sets) next.sets = markRecords(next.sets, earlierBests(program, next)).sets
  return { ...next, status: statusAfter(former, next, planned, status) }
}

/** Done exactly as planned. */
export function prescribedSets({ prescription, individualSetPrescriptions }: PlannedWork) {
  return Array.from({ length: prescription.sets }, (_, index): WorkoutSet => {
    const own = individualSetPrescriptions.find(({ setNumber }) => setNumber === index + 1)
    const repsMax = own?.repsMax ?? prescription.repsMax
    return {
      setNumber: index + 1,
      weight: own?.weight ?? prescription.weight,
      reps: repsMax ?? own?.repsMin ?? prescription.repsMin,
      rpe: own?.rpe ?? prescription.rpe,
      rir: own?.rir ?? prescription.rir,
      durationSeconds: prescription.durationSeconds,
      distanceMeters: prescription.distanceMeters,
      holdSeconds: prescription.holdSeconds,
      avgHr: null,
      maxHr: null,
      difficulty: null,
    }
  })
}

/** A file belongs to a result once, however often it is sent. */
export function attach(
  result: ResultRow,
  uploaded: readonly WorkoutAttachmentKey[],
  createId: () => string,
): ResultRow {
  const attachments = [...(result.attachments ?? [])]
  for (const { storageKey, setNumber = null } of uploaded) {
    if (attachments.some((attachment) => attachment.storageKey === storageKey)) continue
    attachments.push({ id: createId(), storageKey, setNumber })
  }
  return attachments.length > 0 ? { ...result, attachments } : result
}
