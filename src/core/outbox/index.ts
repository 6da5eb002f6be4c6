export { refreshWorkouts } from './cacheRefresh'
export { onDelivery, onQueueChange, type Delivery } from './changes'
export { draftIdOfOp } from './drain'
export { acknowledgeEarlierWrites, type EarlierWrites } from './earlierWrites'
export { computeMediaReplayDeadlines, isMediaReplayExpired } from './media'
export { startOutboxSync } from './start'
export {
  dropObsoleteOps,
  readOutboxStatus,
  retryFailedVisibleOps,
  type OutboxStatusSummary,
} from './status'
export {
  compareAndSwapOpForOwner,
  enqueueOutboxOp,
  getOp,
  getOpsForScope,
  MEDIA_EXPIRED_MESSAGE,
  type OutboxWrite,
} from './store'
export { requestOutboxSync } from './sync'
export { retryFailedOps } from './transitions'
export type { OutboxOp } from './types'
