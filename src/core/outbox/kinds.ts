import type { QueryKey } from '@tanstack/vue-query'

import type { LocalDate } from '../dates'
import type { ApiClient } from '../http'
import type { OutboxSendResult } from './answers'
import type { OutboxOp } from './types'

export type WriteContent = Pick<OutboxOp, 'path' | 'body'>

/**
 * All that the outbox has to know of one kind of write; whoever queues it describes it. What lies on a
 * device may have been queued by any earlier version.
 */
export interface WriteKind {
  isOwn: (path: string) => boolean
  /** What is sent when a newer write finds an earlier one with its key still here; else the newer one. */
  join?: (earlier: unknown, newer: unknown) => unknown
  /** Whether it can't be sent as long as another write is still here; else only their age counts. */
  waitsFor?: (op: OutboxOp, other: OutboxOp) => boolean
  /**
   * What is sent and what the answer means, if that is more than `sendWrite` does. Other failures
   * than its own it leaves to the outbox.
   */
  send?: (client: ApiClient, op: OutboxOp) => Promise<OutboxSendResult>
  /** What was read before the server answered, and is old now. */
  listStaleKeys?: (op: OutboxOp) => readonly QueryKey[]
  /** Uploaded files that it refers to: the server keeps them for a while only. */
  files?: {
    listStorageKeys: (write: WriteContent) => string[]
    expiredMessage: string
  }
  /** What people remember it by, where several writes make up one thing for them. */
  occasion?: {
    /** For one, for few and for many. */
    words: readonly [string, string, string]
    find: (op: OutboxOp) => { id: string; date: LocalDate } | null
  }
}

let kinds: readonly WriteKind[] = []

/** Start-up says what can be queued. A write of no kind is sent as it stands. */
export function describeWrites(described: readonly WriteKind[]): void {
  kinds = described
}

export const findKind = ({ path }: Pick<OutboxOp, 'path'>): WriteKind | undefined =>
  kinds.find(({ isOwn }) => isOwn(path))
