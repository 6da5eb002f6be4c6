/** Why a recovery requested by the user failed. */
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

/** "deferred": the user has unsaved input or decides when to reload. "settled": nothing left to do. */
export type RecoveryOutcome = 'reloading' | 'deferred' | 'blocked' | 'settled'
export type RecoveryAction = () => Promise<RecoveryOutcome>
