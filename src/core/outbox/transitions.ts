import type { Refusal } from './answers'
import { asExpired, isMediaReplayExpired } from './media'
import { getAllOps, getOpsForScope, updateOpIfRevision } from './store'
import type { OutboxOp } from './types'

const SECOND = 1000
const LONGEST_WAIT = 5 * 60 * SECOND
/** Milliseconds; longer than any request takes. */
const STALE_AFTER = 120 * SECOND

type Stored = Promise<OutboxOp | undefined>

export function outboxBackoffMs(attempts: number): number {
  const base = Math.min(SECOND * 2 ** attempts, LONGEST_WAIT)
  return Math.min(base + Math.random() * 0.2 * base, LONGEST_WAIT)
}

function leaveSyncing(op: OutboxOp, changes: Partial<OutboxOp>): OutboxOp {
  const { syncingStartedAt: _, ...rest } = op
  return { ...rest, ...changes }
}

export function markOpSyncing(opId: string, revision: number): Stored {
  return updateOpIfRevision(opId, revision, (op) => ({
    ...op,
    status: 'syncing',
    syncingStartedAt: Date.now(),
  }))
}

export function markOpFailed(
  opId: string,
  { message: lastError, isObsolete = false, isEarly = false }: Refusal,
  revision: number,
): Stored {
  return updateOpIfRevision(opId, revision, (op) => {
    const attempts = op.attempts + 1
    const nextRetryAt = Date.now() + outboxBackoffMs(attempts)
    const refusal = { lastError, isObsolete, isEarly }
    return leaveSyncing(op, { status: 'failed', ...refusal, attempts, nextRetryAt })
  })
}

export function rescheduleOp(opId: string, revision: number, retryAfterMs = 0): Stored {
  return updateOpIfRevision(opId, revision, (op) => {
    const attempts = op.attempts + 1
    const nextRetryAt = Date.now() + Math.max(outboxBackoffMs(attempts), retryAfterMs)
    return leaveSyncing(op, { status: 'pending', attempts, nextRetryAt })
  })
}

export function releaseOp(opId: string, revision: number): Stored {
  return updateOpIfRevision(opId, revision, (op) =>
    leaveSyncing(op, { status: 'pending', nextRetryAt: 0 }),
  )
}

export function markOpExpired(opId: string, revision: number): Stored {
  return updateOpIfRevision(opId, revision, (op) => leaveSyncing(asExpired(op), { nextRetryAt: 0 }))
}

async function countStored(changes: Stored[]): Promise<number> {
  const stored = await Promise.all(changes)
  return stored.filter(Boolean).length
}

/** Queues refused writes again, on the user's request. */
export async function retryFailedOps(
  scope: string,
  filter: (op: OutboxOp) => boolean = () => true,
): Promise<number> {
  const now = Date.now()
  const ops = await getOpsForScope(scope)
  const failed = ops.filter((op) => op.status === 'failed' && filter(op))
  const expired = failed.filter((op) => isMediaReplayExpired(op, now))
  await countStored(expired.map(({ opId, revision }) => markOpExpired(opId, revision)))
  const retried = failed.filter((op) => !expired.includes(op))
  return countStored(
    retried.map(({ opId, revision }) =>
      updateOpIfRevision(opId, revision, (op) =>
        leaveSyncing(op, { status: 'pending', lastError: null, nextRetryAt: 0 }),
      ),
    ),
  )
}

/** The write's files have expired, but its status isn't "expired" yet. */
export const isStaleMediaOp = (op: OutboxOp, now: number): boolean =>
  op.status !== 'syncing' && op.status !== 'expired' && isMediaReplayExpired(op, now)

export async function expireStaleMediaOps(scope?: string, now = Date.now()): Promise<number> {
  const ops = await (scope === undefined ? getAllOps() : getOpsForScope(scope))
  const stale = ops.filter((op) => isStaleMediaOp(op, now))
  return countStored(stale.map(({ opId, revision }) => markOpExpired(opId, revision)))
}

/**
 * Releases writes that a closed page has left in the state "syncing": at once if no other tab can be
 * sending, else after `STALE_AFTER`.
 */
export async function recoverStaleSyncingOps(
  isOnlySender: boolean,
  now = Date.now(),
): Promise<void> {
  const ops = await getAllOps()
  const syncing = ops.filter(({ status }) => status === 'syncing')
  await Promise.all(
    syncing.map(({ opId, revision, syncingStartedAt }) => {
      const release = () =>
        updateOpIfRevision(opId, revision, (op) => leaveSyncing(op, { status: 'pending' }))
      if (isOnlySender) return release()
      if (syncingStartedAt === undefined) {
        return updateOpIfRevision(opId, revision, (op) => ({ ...op, syncingStartedAt: now }))
      }
      // `abs`: the device's clock may have been set back since.
      return Math.abs(now - syncingStartedAt) < STALE_AFTER ? undefined : release()
    }),
  )
}
