export type OutboxMethod = 'POST' | 'PUT' | 'PATCH' | 'DELETE'

/**
 * "failed" waits for its person, "expired" for media to be attached anew; a write leaves the queue only
 * when the server has it, or when its person gives it up.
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
  /** Refused since the server has something newer there. */
  isObsolete?: boolean
  /** Refused since its day has not begun for the server: it goes again by itself. */
  isEarly?: boolean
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

/** What goes again by itself stays refused until it has arrived. */
export const isRefused = ({ status, lastError }: Pick<OutboxOp, 'status' | 'lastError'>): boolean =>
  status === 'failed' || (status !== 'expired' && lastError !== null)

export interface OutboxOwner {
  identityId: string
  authorizationScopeId: string
}
