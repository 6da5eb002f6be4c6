import { formatLocalDate } from '@/core/dates'
import { isRecord } from '@/core/isRecord'
import type { OutboxOp, WriteKind } from '@/core/outbox'
import type { DatedExercise } from '@/domain/workout'

import { toDraftKey, toExercisePlace } from './drafts/storage'
import { areVideosLate } from './lateVideos'
import { findWorkoutScope, isWorkoutResultPath, type WorkoutScopeName } from './paths'
import { MEDIA_EXPIRED_MESSAGE, readBody } from './results/queuedWrite'
import { sendResult } from './results/sendResult'
import { listKeysOfResults } from './results/staleKeys'

/** Adds date, time and id, which earlier versions of the application didn't store in queued results. */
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

/** The exercise, date and scope of a queued write; null when its body lacks them. */
export function findRecorded(op: OutboxOp): (DatedExercise & { scope: WorkoutScopeName }) | null {
  const scope = findWorkoutScope(op.path)
  const { programId, trainingDayId, exerciseEntryId, recordedDate } = readBody(complete(op))
  return scope && programId && trainingDayId && exerciseEntryId && recordedDate
    ? { scope, programId, trainingDayId, exerciseEntryId, recordedDate }
    : null
}

/** Tells the offline queue how to send workout results, whoever recorded them. */
export const workoutWrites: WriteKind = {
  isOwn: isWorkoutResultPath,

  /** The order matters: the service ignores a skip of what is recorded already. */
  nameSubject(op) {
    const { exerciseEntryId, recordedDate } = readBody(op)
    return `${exerciseEntryId}|${recordedDate}`
  },

  send: (client, op) => sendResult(client, complete(op)),

  /** Videos that were to join the result have no place without it. */
  async forget(op) {
    const recorded = findRecorded(op)
    if (!recorded || !areVideosLate()) return
    const { scope: mode, programId, trainingDayId: dayId, recordedDate: date } = recorded
    const draft = toDraftKey(op.authorizationScopeId, { mode, programId, dayId, date })
    const exercise = toExercisePlace(draft, recorded.exerciseEntryId)
    const { dropVideos } = await import('./sendLateVideos')
    await dropVideos(({ place, isLate }) => place === exercise && isLate === true)
  },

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

  /** Each exercise is a write of its own; the list of unsent changes groups them by workout. */
  occasion: {
    words: ['тренировка', 'тренировки', 'тренировок'],
    find(op) {
      const { trainingDayId, recordedDate: date } = findRecorded(op) ?? {}
      return date ? { id: `${trainingDayId}|${date}`, date } : null
    },
  },
}
