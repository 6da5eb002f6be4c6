export { readRefusalCodes, toRefusal, type OutboxSendResult } from './answers'
export { onOutdated, refreshInAllTabs } from './cacheRefresh'
export { onDelivery, type Delivery } from './changes'
export { acknowledgeEarlierWrites, type EarlierWrites } from './earlierWrites'
export { describeWrites, type WriteKind } from './kinds'
export { computeMediaReplayDeadlines, isMediaReplayExpired } from './media'
export { sendWrite } from './sender'
export { holdOutbox, startOutboxSync } from './start'
export {
  dropOps,
  readOutboxStatus,
  retryFailedVisibleOps,
  type OutboxStatusSummary,
} from './status'
export {
  compareAndSwapOpForOwner,
  dropWrites,
  enqueueOutboxOp,
  getAllOps,
  getOp,
  getOpsForScope,
  removeOp,
  type OutboxWrite,
} from './store'
export { requestOutboxSync } from './sync'
export { outboxBackoffMs, retryFailedOps } from './transitions'
export { isRefused, isStillAheadOf, type OutboxOp, type OutboxOwner } from './types'
export { useStoredWrites } from './useStoredWrites'
