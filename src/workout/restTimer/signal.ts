import type { RestTimerIdentity, RestTimerSignalStatus, RestTimerSignalTarget } from './types'

/** The sign that a rest is over, for when nobody looks at the page. */

export const checkRestTimerSignalStatus = async (
  _ownerId: string | null,
): Promise<RestTimerSignalStatus> => 'idle'

export const enableRestTimerSignal = async (
  _ownerId: string | null,
  _subscribe: () => Promise<boolean>,
): Promise<RestTimerSignalStatus> => 'idle'

export const requestExactRestTimerSignal = async (): Promise<RestTimerSignalStatus> => 'unsupported'

/** Rejects when the service can't be told. */
export const scheduleRestTimerSignal = async (
  _target: RestTimerSignalTarget,
): Promise<RestTimerSignalStatus> => 'idle'

/** Answers whether it was done now; else it is tried again later. */
export const cancelRestTimerSignal = async (_timer: RestTimerIdentity): Promise<boolean> => false

export const retryPendingRestTimerCancellations = async (_ownerId: string): Promise<void> => {}

/** Signals of this timer up to this revision are no longer wanted. */
export const writeRestTimerSuppression = async (
  _timer: Pick<RestTimerIdentity, 'timerId' | 'revision'>,
): Promise<void> => {}
