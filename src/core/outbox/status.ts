import { findEarlierWrites, type EarlierWrites } from './earlierWrites'
import { getOpsForScope, removeOp } from './store'
import { expireStaleMediaOps, retryFailedOps } from './transitions'
import type { OutboxOp, OutboxOpStatus, OutboxOwner } from './types'

/** What the user should know of the writes that wait on this device. */
export interface OutboxStatusSummary {
  expiredMediaCount: number
  failedCount: number
  /** Of the refused write that was captured last. */
  failedError: string | null
  /** Of the refused writes, those for which the server has no use any more. */
  obsoleteCount: number
  pendingCount: number
  earlierWrites: EarlierWrites | null
}

const isVisible = ({ visibility }: OutboxOp): boolean => visibility !== 'silent'

export function readOutboxStatus(
  stored: readonly OutboxOp[],
  owner: OutboxOwner,
): OutboxStatusSummary {
  const all = stored.filter(isVisible)
  const ops = all.filter((op) => op.authorizationScopeId === owner.authorizationScopeId)
  const having = (...statuses: OutboxOpStatus[]): OutboxOp[] =>
    ops.filter(({ status }) => statuses.includes(status))
  const failed = having('failed')
  const latest = failed.reduce<OutboxOp | undefined>(
    (latest, op) => (latest && latest.capturedAt >= op.capturedAt ? latest : op),
    undefined,
  )
  return {
    expiredMediaCount: having('expired').length,
    failedCount: failed.length,
    failedError: latest?.lastError ?? null,
    obsoleteCount: failed.filter(({ isObsolete }) => isObsolete).length,
    pendingCount: having('pending', 'syncing').length,
    earlierWrites: findEarlierWrites(all, owner),
  }
}

/** Gives them up, as the user asked for. */
export async function dropObsoleteOps(scope: string): Promise<void> {
  const ops = await getOpsForScope(scope)
  const obsolete = ops.filter((op) => isVisible(op) && op.status === 'failed' && op.isObsolete)
  await Promise.all(obsolete.map(({ opId, revision }) => removeOp(opId, revision)))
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
