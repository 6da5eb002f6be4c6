/*
 * Delivers one queued write over HTTP and turns the outcome into an `OutboxSendResult`. The
 * function from `createOutboxSender` binds the client to the owner's token, lets the write's kind
 * send it or falls back to `sendWrite`, and hands a rejection to `readFailure`. With
 * `getAuthContext`, the sign-in state is read anew for each write, so a write whose owner isn't
 * signed in is deferred without a request.
 */
import { asPersonOfNow, type ApiClient } from '../http'
import { pathTo } from '../path'
import { readFailure, type OutboxSendResult } from './answers'
import { findKind } from './kinds'
import type { OutboxOp } from './types'

export interface OutboxAuthContext {
  accessToken: string | null
  authorizationScopeId: string | null
  authMode: 'online' | 'offline'
  identityId: string | null
}

export type SendOp = (op: OutboxOp) => Promise<OutboxSendResult>

/** The client with the access token of the write's owner. Null unless that person is signed in. */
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

type Request = Pick<OutboxOp, 'method' | 'path' | 'body'>

function submit(client: ApiClient, { method, path: text, body: json }: Request): Promise<Response> {
  const path = pathTo`${text}`
  switch (method) {
    case 'PUT':
      return client.put(path, { json })
    case 'PATCH':
      return client.patch(path, { json })
    case 'DELETE':
      return client.delete(path)
    // Every method not named above is sent as POST. Only DELETE goes without a body.
    default:
      return client.post(path, { json })
  }
}

/**
 * Only a 201 is read, and only a JSON string counts as an id: `"r1"` gives r1, but `{"id":"r1"}`
 * gives an empty one. The write counts as created either way.
 */
async function readServerId(response: Response): Promise<string> {
  if (response.status !== 201) return ''
  const text = await response.text()
  try {
    const id: unknown = JSON.parse(text)
    return typeof id === 'string' ? id : ''
  } catch {
    return '' // a 201 without a readable id
  }
}

/** Sends a write unchanged. Rejects with the request's error. */
export async function sendWrite(client: ApiClient, request: Request): Promise<OutboxSendResult> {
  return { kind: 'created', serverId: await readServerId(await submit(client, request)) }
}

export function createOutboxSender(
  client: ApiClient,
  { getAuthContext }: { getAuthContext?: () => OutboxAuthContext } = {},
): SendOp {
  return async (op) => {
    const bound = getAuthContext ? bindClient(client, op, getAuthContext()) : client
    if (!bound) return { kind: 'deferred' }
    const { send = sendWrite } = findKind(op) ?? {}
    return send(bound, op).catch(readFailure)
  }
}
