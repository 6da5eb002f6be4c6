/** Why a recovery that somebody waits for could not go on. */
export type RecoveryBlockReason =
  | 'runtime-recovery-failed'
  | 'release-marker-unverified'
  | 'persistent-loop-breaker-unavailable'
  | 'current-release-asset-unavailable'
  | 'tab-loop-breaker-unavailable'
  | 'service-worker-registration-failed'
  | 'matching-service-worker-unavailable'
  | 'waiting-service-worker-withdrawn'
  | 'service-worker-activation-unacknowledged'
  | 'service-worker-controller-unavailable'

/**
 * "deferred": the user has something to finish first, or decides themselves. "settled": there is
 * nothing more to do for now.
 */
export type RecoveryOutcome = 'reloading' | 'deferred' | 'blocked' | 'settled'
export type RecoveryAction = () => Promise<RecoveryOutcome>
