/*
 * Runs the outbox against a fake service, so that a test can enqueue writes and see which requests
 * go out. Each start deletes the stored queue, empties the query cache and begins a new list of
 * requests. The running sync, the query client and the clock for capture times are shared by all
 * starts within the module.
 */
import { QueryClient, type QueryKey } from '@tanstack/vue-query'
import { deleteDB } from 'idb'

import { markServerHealthy } from '@/core/connectivity'
import {
  describeWrites,
  enqueueOutboxOp,
  getOpsForScope,
  requestOutboxSync,
  startOutboxSync,
  type OutboxOp,
  type OutboxWrite,
  type WriteKind,
} from '@/core/outbox'

import { startFakeService } from './fakeService'

const owner = { identityId: 'anna', authorizationScopeId: 'scope' }
const session = {
  user: { identityId: owner.identityId },
  authorizationScopeId: owner.authorizationScopeId,
  durableAuthorizationScopeId: owner.authorizationScopeId,
  isAuthorizationScopeVerifiedOnline: true,
  accessToken: 'token',
  authMode: 'online' as const,
}

type Answer = (request: string, body: unknown) => Response | undefined

const queryClient = new QueryClient()
let hasStarted = false
/**
 * Moves on by one millisecond for each write, so that writes get distinct, rising capture times
 * unless `changes` sets its own.
 */
let captured = Date.parse('2030-05-01T10:00:00.000Z')

/**
 * Starts an outbox with the given kinds of writes. Requests succeed unless `answer` returns something else.
 */
export async function startFakeOutbox(kinds: readonly WriteKind[], answer: Answer) {
  await deleteDB('palvano-outbox')
  const requests = await startFakeService(async (request) => {
    const text = await request.text()
    // The service lists a request before it calls this function, so the last entry is the current
    // one as long as requests come one at a time. An empty body is passed on as it is, since
    // `JSON.parse` would throw on it.
    const sent = answer(requests.at(-1) ?? '', text && JSON.parse(text))
    return sent ?? new Response(null, { status: 204 })
  })
  describeWrites(kinds)
  markServerHealthy()
  queryClient.clear()
  // The sync is started only once and keeps the client it was given, which is why that client is
  // cleared above and not replaced.
  if (!hasStarted) startOutboxSync(session, queryClient)
  hasStarted = true
  await requestOutboxSync()

  const enqueue = (path: string, changes: Partial<OutboxWrite> = {}): Promise<OutboxOp> => {
    captured += 1
    const capturedAt = new Date(captured).toISOString()
    return enqueueOutboxOp({ ...owner, path, body: {}, dedupeKey: path, capturedAt, ...changes })
  }
  return {
    requests,
    enqueue,
    readQueue: (): Promise<OutboxOp[]> => getOpsForScope(owner.authorizationScopeId),

    /** Resolves to those `keys` that the delivery of a write invalidates. */
    async findStale(keys: readonly QueryKey[], path: string, body: object): Promise<QueryKey[]> {
      // A key needs an entry in the cache to be marked as invalidated, so each one is given some
      // data first.
      for (const queryKey of keys) queryClient.setQueryData(queryKey, 'data')
      await enqueue(path, { body })
      await requestOutboxSync()
      return keys.filter((queryKey) => queryClient.getQueryState(queryKey)?.isInvalidated)
    },
  }
}
