import { partialMatchKey, type QueryClient, type QueryKey } from '@tanstack/vue-query'

import { invalidateStored } from '../queryPersistence'
import { onReturn } from '../visit'
import { findKind } from './kinds'
import type { OutboxOp } from './types'

/** In one go, so that a query which several keys reach is fetched once. */
function invalidate(queryClient: QueryClient, keys: readonly QueryKey[]): void {
  void queryClient.invalidateQueries({
    predicate: ({ queryKey }) => keys.some((key) => partialMatchKey(queryKey, key)),
  })
}

const REFRESH_DELAY = 500
const CHANNEL = 'palvano-outbox-synced'

/** What has reached the server without the queue makes answers old too, in every tab. */
export function refreshInAllTabs(queryClient: QueryClient, keys: readonly QueryKey[]): void {
  const tabs = new BroadcastChannel(CHANNEL)
  // eslint-disable-next-line unicorn/require-post-message-target-origin -- a channel has none
  tabs.postMessage(keys)
  tabs.close()
  void invalidateStored(queryClient, keys)
}

/**
 * What the server has taken makes old what was read before. What belongs together arrives within a
 * moment, so its screens are read again once at the end of a pass; a long one does not keep them waiting.
 */
export class CacheRefresh {
  readonly #keys = new Map<string, QueryKey>()
  /** One tab sends for all of them. */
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
