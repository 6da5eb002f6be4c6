/** The workout that a timer belongs to. */
export interface RestTimerContext {
  workoutScope: string
  /** The workout page with its query; empty when there is none. */
  returnPath: string
  label?: string
}

export type RestTimerStatus = 'idle' | 'running' | 'paused' | 'completed'

/** Whether people will be told of the end while the page is out of sight. */
export type RestTimerSignalStatus =
  | 'ready'
  | 'best-effort'
  | 'permission-denied'
  | 'unsupported'
  | 'schedule-failed'
  | 'idle'

/** One state of one timer. */
export interface RestTimerIdentity {
  ownerId: string
  timerId: string
  revision: number
}

export interface RestTimerSignalTarget extends RestTimerIdentity {
  /** Epoch milliseconds. */
  endAt: number
  returnPath: string
}
