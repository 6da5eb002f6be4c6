import { enqueueOutboxOp, requestOutboxSync, type OutboxOp, type OutboxOwner } from '@/core/outbox'
import type { Path } from '@/core/path'
import type { WorkoutAttachmentKey } from '@/domain/workout'

import type { WriteBody } from './queuedWrite'

export const toStorageKeys = (videos: readonly WorkoutAttachmentKey[] = []): string[] =>
  videos.map(({ storageKey }) => storageKey)

/** A newer write with the same key (path, exercise and date) replaces the older one in the queue. */
export function toDedupeKey(method: OutboxOp['method'], path: string, body: WriteBody): string {
  const { programId, trainingDayId, exerciseEntryId, recordedDate } = body
  const head = method === 'POST' ? [] : [method]
  return [...head, path, programId, trainingDayId, exerciseEntryId, recordedDate].join('|')
}

interface ResultWrite {
  method?: 'POST' | 'PUT'
  path: Path
  body: WriteBody
  /** The id of the write that this one corrects. */
  opId?: string
}

/** Resolves once the write is stored on this device; it is sent when there is a connection. */
export async function enqueueResult(
  owner: OutboxOwner,
  { method = 'POST', path, body, opId }: ResultWrite,
): Promise<void> {
  const capturedAt = new Date().toISOString()
  await enqueueOutboxOp({
    ...owner,
    opId,
    method,
    path,
    body: { ...body, clientCapturedAtUtc: body.clientCapturedAtUtc ?? capturedAt },
    dedupeKey: toDedupeKey(method, path, body),
    capturedAt,
    freshMediaKeys: toStorageKeys(body.attachmentKeys),
  })
  void requestOutboxSync()
}
