import { formatLocalDate } from '@/core/dates'
import { isRecord } from '@/core/isRecord'
import type { OutboxOp, WriteKind } from '@/core/outbox'

import { findWorkoutScope, isWorkoutResultPath } from './paths'
import { MEDIA_EXPIRED_MESSAGE } from './results/queuedWrite'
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
      const { body } = complete(op)
      if (!isRecord(body)) return null
      const { trainingDayId, recordedDate: date } = body
      return typeof date === 'string' ? { id: `${trainingDayId}|${date}`, date } : null
    },
  },
}
