import { isRecord } from '@/core/isRecord'
import { isRefused, type OutboxOp } from '@/core/outbox'
import type {
  DatedExercise,
  DeloadReason,
  PerformedExercise,
  WorkoutAttachmentKey,
  WorkoutResult,
  WorkoutResultStatus,
  WorkoutSet,
} from '@/domain/workout'

import type { QueueMark } from './shownResult'

export const MEDIA_EXPIRED_MESSAGE =
  'Срок отправки видео истёк. Откройте тренировку и прикрепите видео заново.'

/** The body of a write. Fields left out keep their values in the result. */
export interface WriteBody extends Partial<DatedExercise> {
  /** Only in corrections. */
  resultId?: string
  status?: number
  sets?: WorkoutSet[]
  note?: string
  isDeload?: boolean
  deloadReasonId?: DeloadReason | null
  allowedSubstitutionId?: string | null
  performedExercise?: PerformedExercise | null
  substitutionReason?: string | null
  attachmentKeys?: WorkoutAttachmentKey[]
  /** When the content was entered; for a correction, the time of the version that it corrects. */
  clientCapturedAtUtc?: string
}

/** The parts of a write that determine the result after it. */
export type ResultWrite = Pick<
  OutboxOp,
  'opId' | 'method' | 'path' | 'body' | 'capturedAt' | 'status' | 'lastError'
> &
  Partial<Arrival>

interface Arrival {
  deliveredAt: number
  /** The id of the created result; empty when the service's answer had none. */
  serverId: string
}

export type DeliveredWrite = ResultWrite & Arrival

export const readBody = ({ body }: Pick<OutboxOp, 'body'>): WriteBody =>
  isRecord(body) ? body : {}

/** Whether the write records an exercise as planned. Only earlier versions queued such writes. */
export const isAsPlanned = (path: string): boolean => path.endsWith('/complete-from-prescription')

function readState(op: ResultWrite): QueueMark['state'] {
  if (op.deliveredAt !== undefined) return 'delivered'
  if (op.status === 'expired') return 'expired'
  return isRefused(op) ? 'refused' : 'waiting'
}

export function readMark(op: ResultWrite): QueueMark {
  const { attachmentKeys: videos = [] } = readBody(op)
  const { opId, path, lastError: reason } = op
  return {
    opId,
    state: readState(op),
    reason,
    videos,
    isAsPlanned: isAsPlanned(path),
  }
}

/** The status code that makes a result a skipped one. */
export const SKIPPED = 3

const STATUSES: Readonly<Record<number, WorkoutResultStatus>> = {
  1: 'Completed',
  2: 'PartiallyDone',
  [SKIPPED]: 'Skipped',
  4: 'Substituted',
}

/** The result's status after the write. */
export function statusAfter(op: ResultWrite, former: WorkoutResult): WorkoutResultStatus {
  if (op.path.endsWith('/skip')) return 'Skipped'
  const { status, sets = former.sets, performedExercise = former.performedExercise } = readBody(op)
  const isSkipped = status === SKIPPED || (status === undefined && former.status === 'Skipped')
  if (isSkipped && sets.length === 0) return 'Skipped'
  if (performedExercise) return 'Substituted'
  if (status === undefined && former.status === 'PartiallyDone') return 'PartiallyDone'
  return STATUSES[status ?? 1] ?? 'Completed'
}

/** The fields of the result that the write sets. */
export function readContent(op: ResultWrite): Partial<WorkoutResult> {
  const { sets, note, isDeload, deloadReasonId, performedExercise, substitutionReason } =
    readBody(op)
  const content = { sets, note, isDeload, deloadReasonId, performedExercise, substitutionReason }
  return Object.fromEntries(Object.entries(content).filter(([, value]) => value !== undefined))
}
