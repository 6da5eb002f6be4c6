import type { PassResult } from '../createPasses'
import { runUnlessHeld } from '../tabLock'
import type { OutboxSendResult } from './answers'
import { findKind } from './kinds'
import { isMediaReplayExpired } from './media'
import type { SendOp } from './sender'
import { getAllOps, removeOp } from './store'
import {
  expireStaleMediaOps,
  hasWaited,
  markOpExpired,
  markOpFailed,
  markOpSyncing,
  markServerError,
  releaseOp,
  rescheduleOp,
} from './transitions'
import { type OutboxOp, type OutboxOwner } from './types'

const LOCK = 'palvano-outbox-drain'

/** Runs the work in one tab at a time. Undefined when another tab is sending already. */
export const withOutboxDrainLock = <Result>(
  work: () => Promise<Result>,
): Promise<Result | undefined> => runUnlessHeld(LOCK, work)

/** Oldest first, but after writes that the service has failed at less often. */
const byTurn = (a: OutboxOp, b: OutboxOp): number => {
  const { serverErrors = 0 } = a
  if (serverErrors !== (b.serverErrors ?? 0)) return serverErrors - (b.serverErrors ?? 0)
  if (a.capturedAt === b.capturedAt) return 0
  return a.capturedAt < b.capturedAt ? -1 : 1
}

/** Tells whether an earlier write with the same subject is still to be sent. */
function findFollowers(ops: readonly OutboxOp[]): (op: OutboxOp) => boolean {
  const firstTimes = new Map<string, string>()
  const nameSubject = (op: OutboxOp): string => findKind(op)?.nameSubject?.(op) ?? op.opId
  for (const op of ops) {
    const first = firstTimes.get(nameSubject(op)) ?? op.capturedAt
    const isOnItsWay = op.status === 'pending' || op.status === 'syncing'
    if (isOnItsWay && op.capturedAt <= first) firstTimes.set(nameSubject(op), op.capturedAt)
  }
  return (op) => op.capturedAt > (firstTimes.get(nameSubject(op)) ?? op.capturedAt)
}

/** The writes that can be sent now, in this order. `waitsFor` of their kind may hold some back. */
export function listDueOps(ops: readonly OutboxOp[], owner: OutboxOwner, now: number): OutboxOp[] {
  const own = ops.filter(
    (op) =>
      op.identityId === owner.identityId && op.authorizationScopeId === owner.authorizationScopeId,
  )
  /** Writes that are still unsent when the write in question is sent. */
  const left = new Set(own)
  const isHeld = (op: OutboxOp): boolean => {
    const waitsFor = findKind(op)?.waitsFor
    return waitsFor !== undefined && [...left].some((other) => other !== op && waitsFor(op, other))
  }
  const isFollower = findFollowers(own)
  return own.sort(byTurn).filter((op) => {
    const isWaiting = op.status === 'pending' || (op.status === 'failed' && op.isEarly)
    const canGo = isWaiting && hasWaited(op, now) && !isMediaReplayExpired(op, now)
    const isDue = canGo && !isFollower(op) && !isHeld(op)
    if (isDue) left.delete(op)
    return isDue
  })
}

interface DrainOptions {
  /** False when another person has signed in or the service is unreachable. */
  canContinue?: () => boolean
  /** Called after each delivery, and after each refusal, which shows that the cached data are outdated. */
  onSynced?: (op: OutboxOp, result: OutboxSendResult) => void
}

let isDraining = false

function notify({ onSynced }: DrainOptions, op: OutboxOp, result: OutboxSendResult): void {
  try {
    onSynced?.(op, result)
  } catch (error) {
    console.error('[outbox] onSynced hook failed', error)
  }
}

async function sendAll(
  send: SendOp,
  owner: OutboxOwner,
  options: DrainOptions,
): Promise<PassResult> {
  const { canContinue = () => true } = options
  let count = 0
  let errorsInARow = 0
  let due: OutboxOp[] = []
  while (canContinue()) {
    // A write that this one must wait for may have been queued again since the last read.
    if (!due[0] || findKind(due[0])?.waitsFor)
      due = listDueOps(await getAllOps(), owner, Date.now())
    const op = due.shift()
    if (!op) break
    const syncing = await markOpSyncing(op.opId, op.revision)
    if (!syncing) {
      due = [] // the write was changed meanwhile: read the queue again
      continue
    }
    const { opId, revision } = syncing
    if (isMediaReplayExpired(syncing, Date.now())) {
      await markOpExpired(opId, revision)
      count += 1
      continue
    }
    if (!canContinue()) {
      await releaseOp(opId, revision)
      break
    }

    const result = await send(syncing).catch((): OutboxSendResult => ({ kind: 'transient' }))
    errorsInARow = result.kind === 'server-error' ? errorsInARow + 1 : 0
    switch (result.kind) {
      case 'created':
      case 'already-exists':
        await removeOp(opId, revision)
        notify(options, op, result)
        count += 1
        break
      case 'client-error':
        await markOpFailed(opId, result, revision)
        notify(options, op, result)
        count += 1
        break
      case 'deferred':
        await releaseOp(opId, revision)
        return { count, isBackingOff: false }
      case 'transient':
        await rescheduleOp(opId, revision, result.retryAfterMs)
        return { count, isBackingOff: true }
      case 'server-error':
        await markServerError(opId, revision, result.retryAfterMs)
        // One error may concern only that write; after a second one the service itself seems to be ill.
        if (errorsInARow > 1) return { count, isBackingOff: true }
    }
  }
  return { count, isBackingOff: false }
}

async function findNextRetry({ authorizationScopeId }: OutboxOwner): Promise<number | undefined> {
  const now = Date.now()
  const times = (await getAllOps()).flatMap((op) => {
    const isOwn = op.authorizationScopeId === authorizationScopeId
    return isOwn && op.status === 'pending' && !hasWaited(op, now) ? op.nextRetryAt : []
  })
  return times.length > 0 ? Math.min(...times) : undefined
}

/**
 * Sends the due writes one after the other, until none is left or `canContinue` is false. Counts those that
 * were sent, refused or found expired.
 */
export async function drainOutbox(
  send: SendOp,
  owner: OutboxOwner,
  options: DrainOptions = {},
): Promise<PassResult> {
  if (isDraining) return { count: 0, isBackingOff: false }
  isDraining = true
  try {
    await expireStaleMediaOps(owner.authorizationScopeId)
    const result = await sendAll(send, owner, options)
    return { ...result, retryAt: await findNextRetry(owner) }
  } finally {
    isDraining = false
  }
}
