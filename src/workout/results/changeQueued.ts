import { ExplainedError } from '@/core/errors'
import { RequestIdentityChangedError } from '@/core/identityChange'
import {
  compareAndSwapOpForOwner,
  computeMediaReplayDeadlines,
  isMediaReplayExpired,
  requestOutboxSync,
  type OutboxOp,
  type OutboxOwner,
} from '@/core/outbox'
import { toPlainData } from '@/core/plainData'
import type { WorkoutResultChange } from '@/domain/workout'

import { isRecordPath } from '../paths'
import { toDedupeKey, toStorageKeys } from './enqueue'
import { isAsPlanned, MEDIA_EXPIRED_MESSAGE, readBody, type WriteBody } from './queuedWrite'
import { toSubstitutionFields } from './substitutionFields'

const isExpired = (op: OutboxOp): boolean =>
  op.status === 'expired' || isMediaReplayExpired(op, Date.now())

/** A completion as planned was corrected with its sets in view; a skip stays one without any. */
const becomesRecord = ({ method, path }: OutboxOp, { sets }: WorkoutResultChange): boolean =>
  method === 'POST' && !isRecordPath(path) && (sets.length > 0 || isAsPlanned(path))

function applyChange(op: OutboxOp, change: WorkoutResultChange, recordPath: string): OutboxOp {
  const { attachmentKeys = [], ...earlier } = readBody(op)
  const { sets, note, newVideos = [], substitution } = change
  const isNowRecord = becomesRecord(op, change)
  const now = new Date().toISOString()
  const path = isNowRecord ? recordPath : op.path
  const body: WriteBody = {
    ...earlier,
    sets,
    note,
    ...toSubstitutionFields(substitution),
    ...(isNowRecord && { status: 1 }),
    attachmentKeys: [...(isExpired(op) ? [] : attachmentKeys), ...newVideos],
    // A correction tells what it corrects: by now also what is newer than itself.
    ...((op.method === 'POST' || op.isObsolete) && { clientCapturedAtUtc: now }),
  }
  const newKeys = toStorageKeys(newVideos)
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

/** False when the write has left the queue meanwhile. */
export async function changeQueued(
  { identityId, authorizationScopeId }: OutboxOwner,
  opId: string,
  change: WorkoutResultChange,
  recordPath: string,
): Promise<boolean> {
  const plain = toPlainData(change)
  let needsVideo = false
  const { kind } = await compareAndSwapOpForOwner(
    identityId,
    authorizationScopeId,
    opId,
    undefined,
    (op) => {
      needsVideo = isExpired(op) && !plain.newVideos?.length
      return needsVideo ? op : applyChange(op, plain, recordPath)
    },
  )
  if (kind === 'owner-mismatch') throw new RequestIdentityChangedError()
  if (needsVideo) throw new ExplainedError(MEDIA_EXPIRED_MESSAGE)
  void requestOutboxSync()
  return kind === 'updated'
}
