import { partialMatchKey, type QueryClient, type QueryKey } from '@tanstack/vue-query'

import { invalidateStored } from '../queryPersistence'
import { onReturn } from '../visit'
import { findKind } from './kinds'
import type { OutboxOp } from './types'

type Listener = (keys: readonly QueryKey[]) => void

const listeners = new Set<Listener>()

/** Calls the listener with the keys of answers that a write in this tab or another has made outdated. */
export function onOutdated(listener: Listener): () => void {
  listeners.add(listener)
  return () => void listeners.delete(listener)
}

/** One call for all keys, so that a query matched by several of them is fetched only once. */
function invalidate(queryClient: QueryClient, keys: readonly QueryKey[]): void {
  void queryClient.invalidateQueries({
    predicate: ({ queryKey }) => keys.some((key) => partialMatchKey(queryKey, key)),
  })
  for (const listener of listeners) listener(keys)
}

const REFRESH_DELAY = 500
const CHANNEL = 'palvano-outbox-synced'

/** Refreshes cached answers in all tabs after a write that was sent without the outbox. */
export function refreshInAllTabs(queryClient: QueryClient, keys: readonly QueryKey[]): void {
  const tabs = new BroadcastChannel(CHANNEL)
  // eslint-disable-next-line unicorn/require-post-message-target-origin -- a channel has none
  tabs.postMessage(keys)
  tabs.close()
  void invalidateStored(queryClient, keys)
}

/**
 * Invalidates cached answers after delivered writes, in all tabs. Writes that are delivered within a short
 * time cause a single refresh.
 */
export class CacheRefresh {
  readonly #keys = new Map<string, QueryKey>()
  /** Only one tab sends writes, and tells the others what to refresh. */
  readonly #otherTabs = new BroadcastChannel(CHANNEL)
  #timer: ReturnType<typeof setTimeout> | undefined

  constructor(private readonly queryClient: QueryClient) {
    this.#otherTabs.addEventListener('message', ({ data }: MessageEvent<QueryKey[]>) =>
      invalidate(queryClient, data),
    )
    onReturn(() => void queryClient.invalidateQueries())
  }

  invalidateAfterSync(op: OutboxOp): void {
    const keys = findKind(op)?.listStaleKeys?.(op) ?? []
    for (const key of keys) this.#keys.set(JSON.stringify(key), key)
    this.#timer ??= setTimeout(() => this.flush(), REFRESH_DELAY)
  }

  flush(): void {
    clearTimeout(this.#timer)
    this.#timer = undefined
    if (this.#keys.size === 0) return
    const keys = [...this.#keys.values()]
    this.#keys.clear()
    invalidate(this.queryClient, keys)
    void invalidateStored(this.queryClient, keys)
    // eslint-disable-next-line unicorn/require-post-message-target-origin -- a channel has none
    this.#otherTabs.postMessage(keys)
  }
}
