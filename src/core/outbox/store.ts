/*
 * Keeps queued writes in IndexedDB, at most one per scope and `dedupeKey` when they come through
 * `enqueueOutboxOp`. That path runs through `unstored` to `storeWrite`, which builds the new state
 * inside the transaction of `upsertOpByDedupe`. Each change of a stored write raises its revision
 * by one, so a caller that passes the revision it has read can't overwrite or delete a later
 * state.
 */
import { outliveThePage } from '../lastWords'
import { requestPersistentStorage } from '../persistentStorage'
import { toPlainData } from '../plainData'
import { changeOps, readOps } from './database'
import { findKind } from './kinds'
import { asExpired, computeMediaReplayDeadlines, isMediaReplayExpired } from './media'
import type { OutboxMethod, OutboxOp } from './types'

const PORTION = 100

/**
 * Runs inside an open transaction and so has to answer at once: IndexedDB commits a transaction
 * that is left idle.
 */
export type UpdateOp = (op: OutboxOp) => OutboxOp

export type CompareAndSwapResult =
  | { kind: 'not-found' }
  | { kind: 'owner-mismatch' }
  | { kind: 'revision-mismatch'; currentRevision: number }
  | { kind: 'updated'; op: OutboxOp }

/** Reads in portions: deserialising a long queue at once would block the page. */
export async function getAllOps(): Promise<OutboxOp[]> {
  // Writes that an earlier page couldn't finish storing come first, so that the list includes
  // them.
  await unstored.recover()
  const all: OutboxOp[] = []
  let portion: OutboxOp[]
  do {
    const last = all.at(-1)
    // Continues after the last id, excluding it. With 250 writes the portions are 100, 100 and 50;
    // with exactly 200, a third, empty one ends the loop. A write stored meanwhile under an id
    // that sorts before `last` isn't in the result.
    const range = last && IDBKeyRange.lowerBound(last.opId, true)
    portion = await readOps('getAllOps', (ops) => ops.getAll(range, PORTION))
    all.push(...portion)
  } while (portion.length === PORTION)
  return all
}

export function getOp(opId: string): Promise<OutboxOp | undefined> {
  return readOps('getOp', (ops) => ops.get(opId))
}

export async function getOpsForScope(scope: string): Promise<OutboxOp[]> {
  const ops = await getAllOps()
  return ops.filter((op) => op.authorizationScopeId === scope)
}

/** Updates can't change a write's id and owner. */
function revise({ opId, identityId, authorizationScopeId, revision }: OutboxOp, next: OutboxOp) {
  // The order matters: the fields after `next` override whatever the update put there, including
  // its revision.
  return { ...next, opId, identityId, authorizationScopeId, revision: revision + 1 }
}

const newest = (a: OutboxOp, b: OutboxOp): OutboxOp => (b.revision > a.revision ? b : a)

export function upsertOpByDedupe(
  scope: string,
  dedupeKey: string,
  build: (existing: OutboxOp | undefined) => OutboxOp,
): Promise<OutboxOp> {
  // Not awaited: the write is stored whatever the answer.
  void requestPersistentStorage()
  return changeOps('upsertOpByDedupe', async (ops) => {
    // The index spans all scopes, so the scope is compared afterwards. If several writes remain,
    // the one with the highest revision is continued.
    const sameKey = await ops.index('by-dedupe').getAll(dedupeKey)
    const [first, ...others] = sameKey.filter((op) => op.authorizationScopeId === scope)
    const existing = first && others.reduce(newest, first)
    const built = { ...build(existing), authorizationScopeId: scope }
    const stored = existing ? revise(existing, built) : { ...built, revision: 1 }
    await ops.put(stored)
    return stored
  })
}

/**
 * Undefined as `revision` accepts any. The result is undefined if the write is gone or has another
 * revision; `update` isn't called then.
 */
export function updateOpIfRevision(
  opId: string,
  revision: number | undefined,
  update: UpdateOp,
): Promise<OutboxOp | undefined> {
  return changeOps('updateOpIfRevision', async (ops) => {
    const op = await ops.get(opId)
    if (!op || (revision !== undefined && op.revision !== revision)) return undefined
    const stored = revise(op, update(op))
    await ops.put(stored)
    return stored
  })
}

export function compareAndSwapOpForOwner(
  identityId: string,
  scope: string,
  opId: string,
  /** Undefined accepts any revision. */
  revision: number | undefined,
  update: UpdateOp,
): Promise<CompareAndSwapResult> {
  return changeOps('compareAndSwapOpForOwner', async (ops): Promise<CompareAndSwapResult> => {
    const op = await ops.get(opId)
    if (!op) return { kind: 'not-found' }
    // Compared before the revision, so that another owner doesn't learn the current one.
    if (op.identityId !== identityId || op.authorizationScopeId !== scope) {
      return { kind: 'owner-mismatch' }
    }
    if (revision !== undefined && op.revision !== revision) {
      return { kind: 'revision-mismatch', currentRevision: op.revision }
    }
    const stored = revise(op, update(op))
    await ops.put(stored)
    return { kind: 'updated', op: stored }
  })
}

function deleteOpIfRevision(opId: string, revision: number): Promise<boolean> {
  return changeOps('deleteOpIfRevision', async (ops) => {
    const op = await ops.get(opId)
    // A missing write has no revision and so gives false as well.
    if (op?.revision !== revision) return false
    await ops.delete(opId)
    return true
  })
}

/**
 * True even if there was no such write: IndexedDB deletes a missing key without an error.
 */
async function deleteOp(opId: string): Promise<boolean> {
  await changeOps('deleteOp', (ops) => ops.delete(opId))
  return true
}

export function removeOp(opId: string, revision?: number): Promise<boolean> {
  return revision === undefined ? deleteOp(opId) : deleteOpIfRevision(opId, revision)
}

/** Deletes writes that a later one has made obsolete. */
export async function dropWrites(scope: string, dedupeKeys: readonly string[]): Promise<void> {
  const ops = await getOpsForScope(scope)
  // Status and revision don't matter here: writes being sent are deleted, too.
  const pointless = ops.filter(({ dedupeKey }) => dedupeKeys.includes(dedupeKey))
  await Promise.all(pointless.map(({ opId }) => deleteOp(opId)))
}

export interface OutboxWrite {
  /** Only for the correction of a delivered write: that write's id. */
  opId?: string
  identityId: string
  authorizationScopeId: string
  method?: OutboxMethod
  path: string
  body: unknown
  dedupeKey: string
  /**
   * Deadlines of fresh files are counted from this time, not from when the write is stored.
   */
  capturedAt: string
  /**
   * If left out, a replacement keeps the visibility of the stored write; a first write is visible.
   */
  visibility?: OutboxOp['visibility']
  /** Storage keys of files that were uploaded just now. */
  freshMediaKeys?: readonly string[]
}

function storeWrite({
  freshMediaKeys = [],
  method = 'POST',
  opId = crypto.randomUUID(),
  visibility,
  ...write
}: OutboxWrite): Promise<OutboxOp> {
  const join = findKind(write)?.join
  return upsertOpByDedupe(write.authorizationScopeId, write.dedupeKey, (existing) => {
    // The stored body is joined whatever its status, even after a failure or expiry.
    const body = existing && join ? join(existing.body, write.body) : write.body
    const now = Date.now()
    const { path, capturedAt } = write
    const deadlines = computeMediaReplayDeadlines(existing, path, body, capturedAt, freshMediaKeys)
    // A replacement keeps the stored id and attempts, even if the caller gave another `opId`, but
    // is due at once.
    const op: OutboxOp = {
      opId: existing?.opId ?? opId,
      ...write,
      method,
      body,
      status: 'pending',
      attempts: existing?.attempts ?? 0,
      lastError: null,
      nextRetryAt: 0,
      visibility: visibility ?? existing?.visibility ?? 'visible',
      ...(deadlines && { mediaReplayDeadlines: deadlines }),
      revision: 1,
    }
    const wasExpired =
      existing && (existing.status === 'expired' || isMediaReplayExpired(existing, now))
    // A write that had expired needs a fresh file to become pending again; leaving its files out
    // isn't enough. Even then, each file still in the body must be within its deadline: fresh `b`
    // beside expired `a` stays expired, `b` alone doesn't.
    const isExpired = (wasExpired && freshMediaKeys.length === 0) || isMediaReplayExpired(op, now)
    return isExpired ? asExpired(op) : op
  })
}

const unstored = outliveThePage('palvano:unstored-writes:v1:', storeWrite)

/** Stores a write until it is delivered. It replaces an unsent one with the same `dedupeKey`. */
export const enqueueOutboxOp = ({
  opId = crypto.randomUUID(), // chosen here: the next page may store the same write again
  body = null,
  ...write
}: OutboxWrite): Promise<OutboxOp> => unstored.run({ ...write, opId, body: toPlainData(body) })
