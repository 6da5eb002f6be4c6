import { findEarlierWrites, type EarlierWrites } from './earlierWrites'
import { getAllOps } from './store'
import { expireStaleMediaOps, retryFailedOps } from './transitions'
import type { OutboxOp, OutboxOpStatus, OutboxOwner } from './types'

/** What the user should know of the writes that wait on this device. */
export interface OutboxStatusSummary {
  expiredMediaCount: number
  failedCount: number
  /** Of the refused write that was captured last. */
  failedError: string | null
  pendingCount: number
  earlierWrites: EarlierWrites | null
}

const isVisible = ({ visibility }: OutboxOp): boolean => visibility !== 'silent'

export async function readOutboxStatus(owner: OutboxOwner): Promise<OutboxStatusSummary> {
  const { authorizationScopeId } = owner
  await expireStaleMediaOps(authorizationScopeId)
  const all = (await getAllOps()).filter(isVisible)
  const ops = all.filter((op) => op.authorizationScopeId === authorizationScopeId)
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
    pendingCount: having('pending', 'syncing').length,
    earlierWrites: findEarlierWrites(all, owner),
  }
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
