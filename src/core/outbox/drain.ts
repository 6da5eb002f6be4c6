import { isRecord } from '../isRecord'
import { runUnlessHeld } from '../tabLock'
import type { OutboxSendResult } from './answers'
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

/** The intro draft that a write belongs to; the write that creates it names it in its body. */
export function draftIdOfOp({ path, body }: Pick<OutboxOp, 'path' | 'body'>): string | null {
  const [root, draftId] = path.split('/')
  if (root !== 'client-drafts') return null
  if (draftId) return draftId
  return isRecord(body) && typeof body.id === 'string' ? body.id : null
}

const byCapture = (a: OutboxOp, b: OutboxOp): number => {
  if (a.capturedAt === b.capturedAt) return 0
  return a.capturedAt < b.capturedAt ? -1 : 1
}

/**
 * The writes that may be sent now, oldest first. Those of an intro draft build on one another, so a
 * younger one waits for the older; a refused one waits for the user and holds up nobody.
 */
export function listDueOps(ops: readonly OutboxOp[], owner: OutboxOwner, now: number): OutboxOp[] {
  const waiting = ops.filter(
    (op) =>
      (op.status === 'pending' || op.status === 'syncing') &&
      op.identityId === owner.identityId &&
      op.authorizationScopeId === owner.authorizationScopeId,
  )
  const heldDrafts = new Set<string>()
  return waiting.sort(byCapture).filter((op) => {
    const draftId = draftIdOfOp(op)
    if (draftId && heldDrafts.has(draftId)) return false
    const isDue = op.status === 'pending' && op.nextRetryAt <= now && !isMediaReplayExpired(op, now)
    if (!isDue && draftId) heldDrafts.add(draftId)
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
    // An older write of the same draft may have come back to the queue since the last look.
    if (!due[0] || draftIdOfOp(due[0])) due = listDueOps(await getAllOps(), owner, Date.now())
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
        await markOpFailed(opId, result.message, revision, result.isObsolete)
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
