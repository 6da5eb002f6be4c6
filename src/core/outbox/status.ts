import { getOpsForScope } from './store'
import { expireStaleMediaOps, retryFailedOps } from './transitions'
import type { OutboxOp, OutboxOpStatus } from './types'

/** What the user should know of the writes that wait on this device. */
export interface OutboxStatusSummary {
  expiredMediaCount: number
  failedCount: number
  /** Of the refused write that was captured last. */
  failedError: string | null
  pendingCount: number
}

const isVisible = ({ visibility }: OutboxOp): boolean => visibility !== 'silent'

export async function readOutboxStatus(scope: string): Promise<OutboxStatusSummary> {
  await expireStaleMediaOps(scope)
  const ops = (await getOpsForScope(scope)).filter(isVisible)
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
