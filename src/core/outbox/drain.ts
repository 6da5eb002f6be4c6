import { runUnlessHeld } from '../tabLock'
import type { OutboxSendResult } from './answers'
import { findKind } from './kinds'
import { isMediaReplayExpired } from './media'
import type { SendOp } from './sender'
import { getAllOps, removeOp } from './store'
import {
  expireStaleMediaOps,
  markOpExpired,
  markOpFailed,
  markOpSyncing,
  releaseOp,
  rescheduleOp,
} from './transitions'
import { type OutboxOp, type OutboxOwner } from './types'

const LOCK = 'palvano-outbox-drain'

/** One tab sends at a time. Nothing is returned when another one does already. */
export const withOutboxDrainLock = <Result>(
  work: () => Promise<Result>,
): Promise<Result | undefined> => runUnlessHeld(LOCK, work)

const byCapture = (a: OutboxOp, b: OutboxOp): number => {
  if (a.capturedAt === b.capturedAt) return 0
  return a.capturedAt < b.capturedAt ? -1 : 1
}

/** The writes that may be sent now, oldest first, unless their kind has an order of its own. */
export function listDueOps(ops: readonly OutboxOp[], owner: OutboxOwner, now: number): OutboxOp[] {
  const own = ops.filter(
    (op) =>
      op.identityId === owner.identityId && op.authorizationScopeId === owner.authorizationScopeId,
  )
  /** Those that are still here when it is a write's turn. */
  const left = new Set(own)
  const isHeld = (op: OutboxOp): boolean => {
    const waitsFor = findKind(op)?.waitsFor
    return waitsFor !== undefined && [...left].some((other) => other !== op && waitsFor(op, other))
  }
  return own.sort(byCapture).filter((op) => {
    const isWaiting = op.status === 'pending' || (op.status === 'failed' && op.isEarly)
    const canGo = isWaiting && op.nextRetryAt <= now && !isMediaReplayExpired(op, now)
    const isDue = canGo && !isHeld(op)
    if (isDue) left.delete(op)
    return isDue
  })
}

interface DrainOptions {
  /** Whether the session is still the owner's, and the server within reach. */
  canContinue?: () => boolean
  /** Also after a refusal: it tells that what is known here is old. */
  onSynced?: (op: OutboxOp, result: OutboxSendResult) => void
}

export interface DrainResult {
  /** Writes that were sent, refused or found expired. */
  count: number
  /** The server could not take a write for the moment, so the next one should not follow at once. */
  isBackingOff: boolean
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
): Promise<DrainResult> {
  const { canContinue = () => true } = options
  let count = 0
  let due: OutboxOp[] = []
  while (canContinue()) {
    // One that it waits for may have come back to the queue since the last look.
    if (!due[0] || findKind(due[0])?.waitsFor)
      due = listDueOps(await getAllOps(), owner, Date.now())
    const op = due.shift()
    if (!op) break
    const syncing = await markOpSyncing(op.opId, op.revision)
    if (!syncing) {
      due = [] // changed in the meantime: look again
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
    }
  }
  return { count, isBackingOff: false }
}

/** Sends what is due, one write after another, until nothing is left or something stands in the way. */
export async function drainOutbox(
  send: SendOp,
  owner: OutboxOwner,
  options: DrainOptions = {},
): Promise<DrainResult> {
  if (isDraining) return { count: 0, isBackingOff: false }
  isDraining = true
  try {
    await expireStaleMediaOps(owner.authorizationScopeId)
    return await sendAll(send, owner, options)
  } finally {
    isDraining = false
  }
}
