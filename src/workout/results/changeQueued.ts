import { ExplainedError } from '@/core/errors'
import { RequestIdentityChangedError } from '@/core/identityChange'
import { outliveThePage } from '@/core/lastWords'
import {
  compareAndSwapOpForOwner,
  computeMediaReplayDeadlines,
  isMediaReplayExpired,
  requestOutboxSync,
  type OutboxOp,
  type OutboxOwner,
} from '@/core/outbox'
import { pathTo } from '@/core/path'
import { toPlainData } from '@/core/plainData'
import type { WorkoutResultChange } from '@/domain/workout'

import { findWorkoutScope, isRecordPath, WORKOUT_PATHS } from '../paths'
import { toDedupeKey, toStorageKeys } from './enqueue'
import {
  isAsPlanned,
  MEDIA_EXPIRED_MESSAGE,
  readBody,
  readMark,
  SKIPPED,
  type WriteBody,
} from './queuedWrite'
import { isHeldUp } from './shownResult'
import { toSubstitutionFields } from './substitutionFields'

const ON_ITS_WAY = 'Запись уже отправляется. Удалите видео, когда она дойдёт.'

const isExpired = (op: OutboxOp): boolean =>
  op.status === 'expired' || isMediaReplayExpired(op, Date.now())

/** A completion as planned becomes a normal result when corrected; a skip only when it got sets. */
const becomesRecord = ({ method, path }: OutboxOp, { sets = [] }: WorkoutResultChange): boolean =>
  method === 'POST' && !isRecordPath(path) && (sets.length > 0 || isAsPlanned(path))

/** A record or completion becomes a skip when all of its sets were emptied. */
function toSkip(op: OutboxOp): OutboxOp {
  const scope = findWorkoutScope(op.path)
  if (op.method !== 'POST' || !scope) return op
  const { programId, trainingDayId, exerciseEntryId, recordedDate, ...content } = readBody(op)
  const { isDeload, deloadReasonId } = content
  const exercise = { programId, trainingDayId, exerciseEntryId, recordedDate }
  const path = pathTo`${WORKOUT_PATHS[scope].results}/skip`
  return { ...op, path, body: { ...exercise, isDeload, deloadReasonId } }
}

function applyChange(given: OutboxOp, change: WorkoutResultChange, recordPath: string): OutboxOp {
  const op = change.isSkipped ? toSkip(given) : given
  const { attachmentKeys = [], ...earlier } = readBody(op)
  const { sets, note, newVideos = [], substitution } = change
  const isNowRecord = becomesRecord(op, change)
  const now = new Date().toISOString()
  const newKeys = toStorageKeys(newVideos)
  const kept = isExpired(op) ? [] : attachmentKeys
  const path = isNowRecord ? recordPath : op.path
  const body: WriteBody = {
    ...earlier,
    ...(op.method === 'PUT' && { status: change.isSkipped ? SKIPPED : undefined }),
    ...(sets && { sets }),
    note,
    ...toSubstitutionFields(substitution),
    ...(isNowRecord && { status: 1 }),
    attachmentKeys: [
      ...kept.filter(({ storageKey }) => !newKeys.includes(storageKey)),
      ...newVideos,
    ],
    // A PUT's time names the version that it corrects: keep it, unless the service refused it as outdated.
    ...((op.method === 'POST' || op.isObsolete) && { clientCapturedAtUtc: now }),
  }
  return {
    ...op,
    path,
    body,
    dedupeKey: toDedupeKey(op.method, path, body),
    status: 'pending',
    syncingStartedAt: undefined,
    lastError: null,
    isObsolete: false,
    isEarly: false,
    nextRetryAt: 0,
    mediaReplayDeadlines: computeMediaReplayDeadlines(op, path, body, now, newKeys),
  }
}

/** Changes a queued write if it belongs to the owner; false when it is no longer queued. */
async function changeOwn(
  { identityId, authorizationScopeId }: OutboxOwner,
  opId: string,
  change: (op: OutboxOp) => OutboxOp,
): Promise<boolean> {
  const { kind } = await compareAndSwapOpForOwner(
    identityId,
    authorizationScopeId,
    opId,
    undefined,
    change,
  )
  if (kind === 'owner-mismatch') throw new RequestIdentityChangedError()
  return kind === 'updated'
}

interface Correction {
  owner: OutboxOwner
  opId: string
  change: WorkoutResultChange
  recordPath: string
}

async function correctQueued({ owner, opId, change, recordPath }: Correction): Promise<boolean> {
  let needsVideo = false
  const isChanged = await changeOwn(owner, opId, (op) => {
    needsVideo = isExpired(op) && !change.newVideos?.length
    return needsVideo ? op : applyChange(op, change, recordPath)
  })
  if (needsVideo) throw new ExplainedError(MEDIA_EXPIRED_MESSAGE)
  void requestOutboxSync()
  return isChanged
}

const corrections = outliveThePage('palvano:unstored-corrections:v1:', correctQueued)

/** False when the write is no longer queued. */
export const changeQueued = (
  { identityId, authorizationScopeId }: OutboxOwner,
  opId: string,
  change: WorkoutResultChange,
  recordPath: string,
): Promise<boolean> => {
  const owner = { identityId, authorizationScopeId }
  return corrections.run({ owner, opId, change: toPlainData(change), recordPath })
}

/** Applies corrections left by a closed page. Call it before the queue is sent. */
export const recoverCorrections = corrections.recover

function withoutVideo(op: OutboxOp, storageKey: string): OutboxOp {
  const { attachmentKeys = [], ...others } = readBody(op)
  const left = attachmentKeys.filter((video) => video.storageKey !== storageKey)
  const changed = { ...op, body: { ...others, attachmentKeys: left } }
  const isStillExpired = op.status !== 'expired' || isMediaReplayExpired(changed, Date.now())
  return isStillExpired ? changed : { ...changed, status: 'failed', lastError: null }
}

/** Removes a video from a refused write only, since a waiting one may be in transit with it. */
export async function dropQueuedVideo(
  owner: OutboxOwner,
  opId: string,
  storageKey: string,
): Promise<void> {
  let isWaiting = false
  await changeOwn(owner, opId, (op) => {
    isWaiting = isHeldUp({ queued: readMark(op) })
    return isWaiting ? withoutVideo(op, storageKey) : op
  })
  if (!isWaiting) throw new ExplainedError(ON_ITS_WAY)
}
