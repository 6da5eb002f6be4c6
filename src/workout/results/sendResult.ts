import type { ApiClient } from '@/core/http'
import { isRecord } from '@/core/isRecord'
import {
  readRefusalCodes,
  sendWrite,
  toRefusal,
  type OutboxOp,
  type OutboxSendResult,
} from '@/core/outbox'

import { isRecordPath } from '../paths'
import { toRequestBody } from './requestBody'
import {
  attachVideos,
  findStoredCounterpart,
  isCorrected,
  listAttachments,
} from './storedCounterpart'

const ALREADY_EXISTS = 'WorkoutResults.AlreadyExists'
const FUTURE_DATE = 'WorkoutResults.FutureDate'
const STALE_OFFLINE_WRITE = 'WorkoutResults.StaleOfflineWrite'

/** The service's reason for keeping its own version; undefined for errors other than a conflict. */
function findConflict(error: unknown): string | undefined {
  const codes = readRefusalCodes(error, 409)
  return [STALE_OFFLINE_WRITE, ALREADY_EXISTS].find((code) => codes.includes(code))
}

async function submit(client: ApiClient, op: OutboxOp): Promise<OutboxSendResult> {
  if (!isRecord(op.body)) return sendWrite(client, op)
  const sent = await sendWrite(client, { ...op, body: toRequestBody(op) })
  if (op.method === 'PUT') await attachVideos(client, op.path, op.body)
  return sent
}

/** The service's newer content stays, but the write's videos are still attached to it. */
async function keepStored(
  client: ApiClient,
  path: string,
  body: unknown,
): Promise<OutboxSendResult> {
  await attachVideos(client, path, body)
  return { kind: 'already-exists' }
}

async function settleConflict(
  client: ApiClient,
  op: OutboxOp,
  error: unknown,
): Promise<OutboxSendResult> {
  const { method, path, body } = op
  const isStale = findConflict(error) === STALE_OFFLINE_WRITE
  if (method === 'PUT') {
    const isDone = isStale && (await isCorrected(client, op))
    await attachVideos(client, path, body)
    if (isDone) return { kind: 'created', serverId: '' }
    return toRefusal(error, { isObsolete: true }) // the author decides whether to send the correction again
  }
  const hasNothingToAdd = isStale && listAttachments(body).length === 0
  if (!isRecordPath(path) || hasNothingToAdd) return { kind: 'already-exists' }

  const stored = await findStoredCounterpart(client, op)
  if (!stored) return toRefusal(error) // keep the content, it exists only on this device
  if (isStale) return keepStored(client, stored.path, body)
  try {
    if (Object.keys(stored.changes).length > 0)
      await client.put(stored.path, { json: stored.changes })
  } catch (refusal) {
    if (findConflict(refusal)) return keepStored(client, stored.path, body)
    throw refusal
  }
  await attachVideos(client, stored.path, body)
  return { kind: 'created', serverId: stored.id }
}

const EARLY_MESSAGE =
  'Для сервера этот день ещё не наступил. Возможно, часы на устройстве спешат. Когда день наступит, запись отправится сама.'

/** The service allows one result per exercise and date: an existing one is updated with the write. */
export async function sendResult(client: ApiClient, op: OutboxOp): Promise<OutboxSendResult> {
  try {
    return await submit(client, op)
  } catch (error) {
    if (readRefusalCodes(error, 400).includes(FUTURE_DATE)) {
      return toRefusal(error, { message: EARLY_MESSAGE, isEarly: true })
    }
    if (!findConflict(error)) throw error
    return settleConflict(client, op, error)
  }
}
