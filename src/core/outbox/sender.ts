import { HTTPError } from 'ky'

import { formatLocalDate } from '../dates'
import { asPersonOfNow, type ApiClient } from '../http'
import { isRecord } from '../isRecord'
import { pathTo } from '../path'
import { isRecordPath, isWorkoutResultPath } from '../workoutPaths'
import { extractErrorCodes, readFailure, syncErrorMessage, type OutboxSendResult } from './answers'
import { attachVideos, findStoredCounterpart, listAttachments } from './repair'
import { type OutboxOp } from './types'

export interface OutboxAuthContext {
  accessToken: string | null
  authorizationScopeId: string | null
  authMode: 'online' | 'offline'
  identityId: string | null
}

export type SendOp = (op: OutboxOp) => Promise<OutboxSendResult>

const ALREADY_EXISTS = 'WorkoutResults.AlreadyExists'
const STALE_OFFLINE_WRITE = 'WorkoutResults.StaleOfflineWrite'

/** A client that sends as the owner of the write, or not at all. */
function bindClient(client: ApiClient, op: OutboxOp, auth: OutboxAuthContext): ApiClient | null {
  const { identityId, authorizationScopeId } = op
  const { accessToken } = auth
  const isOwner =
    auth.authMode === 'online' &&
    auth.identityId === identityId &&
    auth.authorizationScopeId === authorizationScopeId
  return isOwner && authorizationScopeId && accessToken
    ? client.extend(asPersonOfNow(accessToken))
    : null
}

/** A workout result tells when it was recorded, however long it has waited. */
export function enrichOutboxBody({ path, body, capturedAt, opId }: OutboxOp): unknown {
  if (!path.includes('workout-results') || !isRecord(body)) return body
  const ids = [body.programId, body.trainingDayId, body.exerciseEntryId]
  const captured = new Date(capturedAt)
  const isResult = ids.every((id) => typeof id === 'string') && !Number.isNaN(captured.getTime())
  if (!isResult) return body
  return {
    recordedDate: formatLocalDate(captured),
    clientCapturedAtUtc: capturedAt,
    clientOperationId: opId,
    ...body,
  }
}

function submit(client: ApiClient, op: OutboxOp, json: unknown): Promise<Response> {
  const path = pathTo`${op.path}`
  switch (op.method) {
    case 'PUT':
      return client.put(path, { json })
    case 'PATCH':
      return client.patch(path, { json })
    case 'DELETE':
      return client.delete(path)
    default:
      return client.post(path, { json })
  }
}

async function readServerId(response: Response): Promise<string> {
  if (response.status !== 201) return ''
  const text = await response.text()
  try {
    const id: unknown = JSON.parse(text)
    return typeof id === 'string' ? id : ''
  } catch {
    return '' // created all the same
  }
}

/** The reason why the server keeps what it has of a workout, if that is what an error tells. */
function findConflict(error: unknown): string | undefined {
  if (!(error instanceof HTTPError) || error.response.status !== 409) return undefined
  const codes = extractErrorCodes(error.data)
  return [STALE_OFFLINE_WRITE, ALREADY_EXISTS].find((code) => codes.includes(code))
}

async function submitResult(client: ApiClient, op: OutboxOp, body: unknown): Promise<Response> {
  if (op.method !== 'PUT' || !isRecord(body)) return submit(client, op, body)
  const { attachmentKeys: _, ...changes } = body
  const response = await submit(client, op, changes)
  await attachVideos(client, op.path, body)
  return response
}

/** Newer content stands, but a film of the workout is content of its own. */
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
  body: unknown,
  error: unknown,
): Promise<OutboxSendResult> {
  const isStale = findConflict(error) === STALE_OFFLINE_WRITE
  if (op.method === 'PUT') {
    await attachVideos(client, op.path, body)
    // Whoever has corrected something decides whether it still holds.
    return { kind: 'client-error', message: syncErrorMessage(error), isObsolete: true }
  }
  const hasNothingToAdd = isStale && listAttachments(body).length === 0
  if (!isRecordPath(op.path) || hasNothingToAdd) return { kind: 'already-exists' }

  const stored = await findStoredCounterpart(client, op, body)
  // Nobody else has what was entered.
  if (!stored) return { kind: 'client-error', message: syncErrorMessage(error) }
  const { id, path, changes } = stored
  if (isStale) return keepStored(client, path, body)
  try {
    if (Object.keys(changes).length > 0) await client.put(path, { json: changes })
  } catch (refusal) {
    if (findConflict(refusal)) return keepStored(client, path, body)
    throw refusal
  }
  await attachVideos(client, path, body)
  return { kind: 'created', serverId: id }
}

export function createOutboxSender(
  client: ApiClient,
  { getAuthContext }: { getAuthContext?: () => OutboxAuthContext } = {},
): SendOp {
  return async (op) => {
    const bound = getAuthContext ? bindClient(client, op, getAuthContext()) : client
    if (!bound) return { kind: 'deferred' }
    const body = enrichOutboxBody(op)
    const isResult = isWorkoutResultPath(op.path)
    try {
      const response = await (isResult ? submitResult : submit)(bound, op, body)
      return { kind: 'created', serverId: await readServerId(response) }
    } catch (error) {
      if (!isResult || !findConflict(error)) return readFailure(error)
      return settleConflict(bound, op, body, error).catch(readFailure)
    }
  }
}
