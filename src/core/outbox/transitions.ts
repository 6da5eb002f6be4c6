import type { Refusal } from './answers'
import { asExpired, isMediaReplayExpired } from './media'
import { getAllOps, getOpsForScope, updateOpIfRevision } from './store'
import { isRefused, type OutboxOp } from './types'

const SECOND = 1000
const LONGEST_WAIT = 5 * 60 * SECOND
/** Connections break for moments, while an error of the service usually waits for its makers. */
const LONGEST_WAIT_WITHOUT_ANSWER = 30 * SECOND
/** After so many errors of the service people must know of the write. */
const MANY_ERRORS = 8
const SERVER_ERROR = 'На сервере ошибка. Запись отправится сама, когда её исправят.'
/** Milliseconds; longer than any request takes. */
const STALE_AFTER = 120 * SECOND

type Stored = Promise<OutboxOp | undefined>

export function outboxBackoffMs(attempts: number): number {
  const base = Math.min(SECOND * 2 ** attempts, LONGEST_WAIT)
  return Math.min(base + Math.random() * 0.2 * base, LONGEST_WAIT)
}

/** A wait also ends when the clock was put back, since nobody knows how much of it is left. */
export const hasWaited = (
  { nextRetryAt, failedAt = nextRetryAt - LONGEST_WAIT }: OutboxOp,
  now: number,
): boolean => nextRetryAt <= now || now < failedAt

function waitAfterFailure(milliseconds: number): Pick<OutboxOp, 'failedAt' | 'nextRetryAt'> {
  const failedAt = Date.now()
  return { failedAt, nextRetryAt: failedAt + milliseconds }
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
    const refusal = { lastError, isObsolete, isEarly }
    const wait = waitAfterFailure(outboxBackoffMs(attempts))
    return leaveSyncing(op, { status: 'failed', ...refusal, attempts, ...wait })
  })
}

export function rescheduleOp(opId: string, revision: number, retryAfterMs = 0): Stored {
  return updateOpIfRevision(opId, revision, (op) => {
    const attempts = op.attempts + 1
    const pause = Math.min(outboxBackoffMs(attempts), LONGEST_WAIT_WITHOUT_ANSWER)
    const wait = waitAfterFailure(Math.max(pause, retryAfterMs))
    return leaveSyncing(op, { status: 'pending', attempts, ...wait })
  })
}

/** The write goes on being tried. After many errors it is also shown among the refused ones. */
export function markServerError(opId: string, revision: number, retryAfterMs = 0): Stored {
  return updateOpIfRevision(opId, revision, (op) => {
    const serverErrors = (op.serverErrors ?? 0) + 1
    const wait = waitAfterFailure(Math.max(outboxBackoffMs(serverErrors), retryAfterMs))
    const lastError = serverErrors < MANY_ERRORS ? op.lastError : SERVER_ERROR
    return leaveSyncing(op, { status: 'pending', serverErrors, lastError, ...wait })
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

/** Sends refused writes again, on the user's request. */
export async function retryFailedOps(
  scope: string,
  filter: (op: OutboxOp) => boolean = () => true,
): Promise<number> {
  const now = Date.now()
  const ops = await getOpsForScope(scope)
  const failed = ops.filter((op) => isRefused(op) && op.status !== 'syncing' && filter(op))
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
