import type { WorkoutAttachmentKey, WorkoutResult } from '@/domain/workout'

/** How the write stands whose content a result shows. */
export interface QueueMark {
  opId: string
  /**
   * What was refused or has expired waits for a change by hand. The service has what is delivered,
   * but the list has not been read again since.
   */
  state: 'waiting' | 'refused' | 'expired' | 'delivered'
  /** Why it was refused. */
  reason: string | null
  /** They go with it. */
  videos: readonly WorkoutAttachmentKey[]
  /** It was queued without its sets: the service takes them from the plan. */
  isAsPlanned?: boolean
}

/** It does not arrive by itself: its author has to change it, or to give it up. */
export const isHeldUp = ({ queued }: { queued?: QueueMark }): boolean =>
  queued?.state === 'refused' || queued?.state === 'expired'

/** A result as screens show it, together with what only this device knows of it. */
export interface ShownResult extends WorkoutResult {
  /** There until the service tells of it. */
  queued?: QueueMark
}

/** The service gives a result its id when the write arrives. */
const UNSENT = 'pending:'

export const unsentId = (opId: string): string => UNSENT + opId

export const isUnsent = ({ id }: Pick<WorkoutResult, 'id'>): boolean => id.startsWith(UNSENT)
