import type { WorkoutAttachmentKey, WorkoutResult } from '@/domain/workout'

/** The state of the write from which a result's content comes. */
export interface QueueMark {
  opId: string
  /**
   * "refused" and "expired" writes need a change by the author. "delivered": stored on the service, but
   * the list of results hasn't been reloaded since.
   */
  state: 'waiting' | 'refused' | 'expired' | 'delivered'
  /** The reason of the refusal. */
  reason: string | null
  /** Videos that the write will attach. */
  videos: readonly WorkoutAttachmentKey[]
  /** Queued without sets: the service fills them in from the prescription. */
  isAsPlanned?: boolean
}

/** Whether the write was refused or has expired, so that its author must change or discard it. */
export const isHeldUp = ({ queued }: { queued?: QueueMark }): boolean =>
  queued?.state === 'refused' || queued?.state === 'expired'

/** A result with the state of its unsent changes on this device. */
export interface ShownResult extends WorkoutResult {
  /** Set until the service's list contains the write. */
  queued?: QueueMark
}

/** By this time the service notices that a result was changed meanwhile. Unsent content has none. */
export const versionOf = ({ queued, modifiedOnUtc, createdOnUtc }: ShownResult) =>
  queued ? undefined : (modifiedOnUtc ?? createdOnUtc)

/** Prefix of temporary ids; the service assigns the real id on delivery. */
const UNSENT = 'pending:'

export const unsentId = (opId: string): string => UNSENT + opId

export const isUnsent = ({ id }: Pick<WorkoutResult, 'id'>): boolean => id.startsWith(UNSENT)
