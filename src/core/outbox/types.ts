export type OutboxMethod = 'POST' | 'PUT' | 'PATCH' | 'DELETE'

/**
 * "failed" waits for a retry by hand, "expired" for media to be attached anew; a write leaves the
 * queue only when the server has it.
 */
export type OutboxOpStatus = 'pending' | 'syncing' | 'failed' | 'expired'

export interface MediaReplayDeadline {
  storageKey: string
  /** Empty: the file must not be sent any more. */
  expiresAt: string
}

/** One write that this device has accepted and the server has not confirmed yet. */
export interface OutboxOp {
  opId: string
  identityId: string
  authorizationScopeId: string
  method: OutboxMethod
  /** Relative to the base of the API, made by `pathTo`. */
  path: string
  body: unknown
  /** Within its scope a newer write with the same key takes the place of this one. */
  dedupeKey: string
  /** When the user made the change: orders what is sent. */
  capturedAt: string
  status: OutboxOpStatus
  attempts: number
  lastError: string | null
  /** Refused since the server has no place for it any more, or something newer there. */
  isObsolete?: boolean
  nextRetryAt: number
  /** Only while it is "syncing". */
  syncingStartedAt?: number
  /** What is silent concerns nobody on the screen. */
  visibility: 'visible' | 'silent'
  mediaReplayDeadlines?: MediaReplayDeadline[]
  /** Its person was told that it waits for an earlier trainer. */
  isKnownToWait?: boolean
  /** Grows with every change; whoever decided something about an older one is too late. */
  revision: number
}

export interface OutboxOwner {
  identityId: string
  authorizationScopeId: string
}
