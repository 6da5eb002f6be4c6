/** The workout that a timer belongs to. */
export interface RestTimerContext {
  workoutScope: string
  /** The workout page with its query; empty when there is none. */
  returnPath: string
  label?: string
}

export type RestTimerStatus = 'idle' | 'running' | 'paused' | 'completed'

/** Whether a background signal will announce the end while the page is hidden. */
export type RestTimerSignalStatus =
  | 'ready'
  | 'best-effort'
  | 'permission-denied'
  | 'unsupported'
  | 'schedule-failed'
  | 'idle'

/** Identifies one state of a timer: each change gets a new revision. */
export interface RestTimerIdentity {
  ownerId: string
  timerId: string
  revision: number
}

export interface RestTimerSignalTarget extends RestTimerIdentity {
  /** The end of the rest in epoch milliseconds. */
  endAt: number
  returnPath: string
}
