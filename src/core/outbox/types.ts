export type OutboxMethod = 'POST' | 'PUT' | 'PATCH' | 'DELETE'

/**
 * "failed": refused, and waits for the user's decision. "expired": files must be attached again. A write
 * leaves the queue only when it was delivered or discarded by the user.
 */
export type OutboxOpStatus = 'pending' | 'syncing' | 'failed' | 'expired'

export interface MediaReplayDeadline {
  storageKey: string
  /** Empty for a file of unknown age, which counts as expired. */
  expiresAt: string
}

/** A write that waits on this device until the service has accepted it. */
export interface OutboxOp {
  opId: string
  identityId: string
  authorizationScopeId: string
  method: OutboxMethod
  /** Relative to the base of the API, made by `pathTo`. */
  path: string
  body: unknown
  /** A newer write with the same key and scope replaces this one. */
  dedupeKey: string
  /** When the user made the change. Writes are sent in this order. */
  capturedAt: string
  status: OutboxOpStatus
  attempts: number
  lastError: string | null
  /** Refused because the service has a newer value. */
  isObsolete?: boolean
  /** Refused because its date hasn't begun anywhere on earth. Sent again automatically. */
  isEarly?: boolean
  nextRetryAt: number
  /** When the latest try failed. A later time than now means that the clock was put back since. */
  failedAt?: number
  /** How many tries the service has answered with an error of its own. */
  serverErrors?: number
  /** Set only in the status "syncing". */
  syncingStartedAt?: number
  /** Silent writes aren't shown to the user. */
  visibility: 'visible' | 'silent'
  mediaReplayDeadlines?: MediaReplayDeadline[]
  /** The notice about writes for a former trainer was shown. */
  isKnownToWait?: boolean
  /** Increased by every change, for compare-and-set updates. */
  revision: number
}

/**
 * Also true for writes that go on being tried although people must know of them: those refused as too
 * early, and those that the service keeps answering with errors.
 */
export const isRefused = ({ status, lastError }: Pick<OutboxOp, 'status' | 'lastError'>): boolean =>
  status === 'failed' || (status !== 'expired' && lastError !== null)

/** Whether the write was made before the other and hasn't been answered yet. */
export const isStillAheadOf = (op: OutboxOp, other: OutboxOp): boolean =>
  (op.status === 'pending' || op.status === 'syncing') && op.capturedAt < other.capturedAt

export interface OutboxOwner {
  identityId: string
  authorizationScopeId: string
}
