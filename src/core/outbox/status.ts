import { findEarlierWrites, type EarlierWrites } from './earlierWrites'
import { findKind } from './kinds'
import { removeOp } from './store'
import { expireStaleMediaOps, retryFailedOps } from './transitions'
import { isRefused, type OutboxOp, type OutboxOwner } from './types'

/** The unsent writes that are shown to their owner. */
export interface OutboxStatusSummary {
  /** Writes whose files must be attached again. These and the refused ones are ordered by `capturedAt`. */
  expired: readonly OutboxOp[]
  refused: readonly OutboxOp[]
  pendingCount: number
  earlierWrites: EarlierWrites | null
}

const isVisible = ({ visibility }: OutboxOp): boolean => visibility !== 'silent'

export function readOutboxStatus(
  stored: readonly OutboxOp[],
  owner: OutboxOwner,
): OutboxStatusSummary {
  const all = stored.filter(isVisible)
  const ops = all
    .filter((op) => op.authorizationScopeId === owner.authorizationScopeId)
    .sort((a, b) => a.capturedAt.localeCompare(b.capturedAt))
  const expired = ops.filter(({ status }) => status === 'expired')
  const refused = ops.filter(isRefused)
  return {
    expired,
    refused,
    pendingCount: ops.length - expired.length - refused.length,
    earlierWrites: findEarlierWrites(all, owner),
  }
}

/** Deletes writes that the user gives up, in exactly the given revisions: later changes are kept. */
export async function dropOps(ops: readonly OutboxOp[]): Promise<void> {
  await Promise.all(
    ops.map(async (op) => {
      if (await removeOp(op.opId, op.revision)) await findKind(op)?.forget?.(op)
    }),
  )
}

interface Retry {
  getCurrentScope: () => string | null
  requestSync: () => Promise<unknown>
}

export async function retryFailedVisibleOps(
  scope: string,
  { getCurrentScope, requestSync }: Retry,
): Promise<number> {
  await expireStaleMediaOps(scope)
  const count = await retryFailedOps(scope, isVisible)
  if (count > 0 && getCurrentScope() === scope) await requestSync()
  return count
}
