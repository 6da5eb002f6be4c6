import { formatLocalDate } from '@/core/dates'
import { isRecord } from '@/core/isRecord'
import type { OutboxOp, WriteKind } from '@/core/outbox'
import type { DatedExercise } from '@/domain/workout'

import { findWorkoutScope, isWorkoutResultPath, type WorkoutScopeName } from './paths'
import { MEDIA_EXPIRED_MESSAGE, readBody } from './results/queuedWrite'
import { sendResult } from './results/sendResult'
import { listKeysOfResults } from './results/staleKeys'

/** A result tells when it was recorded, however long it has waited; earlier versions left that out. */
function complete(op: OutboxOp): OutboxOp {
  const { body, capturedAt, opId } = op
  if (!isRecord(body)) return op
  const ids = [body.programId, body.trainingDayId, body.exerciseEntryId]
  const captured = new Date(capturedAt)
  const isResult = ids.every((id) => typeof id === 'string') && !Number.isNaN(captured.getTime())
  if (!isResult) return op
  const marks = {
    recordedDate: formatLocalDate(captured),
    clientCapturedAtUtc: capturedAt,
    clientOperationId: opId,
  }
  return { ...op, body: { ...marks, ...body } }
}

/** Which exercise of which workout a write is about; null when it does not say. */
export function findRecorded(op: OutboxOp): (DatedExercise & { scope: WorkoutScopeName }) | null {
  const scope = findWorkoutScope(op.path)
  const { programId, trainingDayId, exerciseEntryId, recordedDate } = readBody(complete(op))
  return scope && programId && trainingDayId && exerciseEntryId && recordedDate
    ? { scope, programId, trainingDayId, exerciseEntryId, recordedDate }
    : null
}

/** What is recorded of workouts: by clients, by trainers for them, and by trainers for themselves. */
export const workoutWrites: WriteKind = {
  isOwn: isWorkoutResultPath,

  send: (client, op) => sendResult(client, complete(op)),

  listStaleKeys({ path, body }) {
    const scope = findWorkoutScope(path)
    if (!scope || !isRecord(body)) return []
    const { programId, trainingDayId } = body
    if (typeof programId !== 'string' || typeof trainingDayId !== 'string') return []
    return listKeysOfResults({ scope, programId, trainingDayId })
  },

  files: {
    expiredMessage: MEDIA_EXPIRED_MESSAGE,
    listStorageKeys({ body }) {
      if (!isRecord(body) || !Array.isArray(body.attachmentKeys)) return []
      const storageKeys = body.attachmentKeys.flatMap((attachment: unknown) => {
        const storageKey = isRecord(attachment) ? attachment.storageKey : undefined
        return typeof storageKey === 'string' && storageKey !== '' ? [storageKey] : []
      })
      return [...new Set(storageKeys)]
    },
  },

  /** Every exercise is a write of its own, but people remember workouts. */
  occasion: {
    words: ['тренировка', 'тренировки', 'тренировок'],
    find(op) {
      const { trainingDayId, recordedDate: date } = findRecorded(op) ?? {}
      return date ? { id: `${trainingDayId}|${date}`, date } : null
    },
  },
}
