import type { QueryKey } from '@tanstack/vue-query'

import type { LocalDate } from '../dates'
import type { ApiClient } from '../http'
import type { OutboxSendResult } from './answers'
import type { OutboxOp } from './types'

export type WriteContent = Pick<OutboxOp, 'path' | 'body'>

/**
 * Tells the outbox how to treat one kind of write; each feature describes its own. Bodies in the queue may
 * come from earlier versions of the application.
 */
export interface WriteKind {
  isOwn: (path: string) => boolean
  /**
   * Combines the bodies when an unsent write has the same key. Without it, the newer one replaces the
   * earlier.
   */
  join?: (earlier: unknown, newer: unknown) => unknown
  /** Names what the write changes. Writes with the same subject are sent by age, one after the other. */
  nameSubject?: (op: OutboxOp) => string
  /** Whether `op` must not be sent before `other`. Without it, writes are sent by age. */
  waitsFor?: (op: OutboxOp, other: OutboxOp) => boolean
  /** Replaces `sendWrite`. Rethrow errors that the kind doesn't handle: the outbox does. */
  send?: (client: ApiClient, op: OutboxOp) => Promise<OutboxSendResult>
  /** The queries whose answers the write makes outdated. */
  listStaleKeys?: (op: OutboxOp) => readonly QueryKey[]
  /**
   * Uploaded files that the body refers to. The service deletes them after some time if no write has
   * arrived.
   */
  files?: {
    listStorageKeys: (write: WriteContent) => string[]
    expiredMessage: string
  }
  /** Deletes what else this device keeps for a write that the user has given up. */
  forget?: (op: OutboxOp) => Promise<void>
  /** What people call a group of writes, such as a workout with its results. */
  occasion?: {
    /** The noun's forms after 1, 2 and 5. */
    words: readonly [string, string, string]
    find: (op: OutboxOp) => { id: string; date: LocalDate } | null
  }
}

let kinds: readonly WriteKind[] = []

/** Called by start-up. Writes of unknown kinds are sent unchanged. */
export function describeWrites(described: readonly WriteKind[]): void {
  kinds = described
}

export const findKind = ({ path }: Pick<OutboxOp, 'path'>): WriteKind | undefined =>
  kinds.find(({ isOwn }) => isOwn(path))
