import type { Router } from 'vue-router'

import { isConnectivityImpaired } from '@/core/connectivity'
import { whenIdle } from '@/core/idle'

import type { PageLoader } from './lazyRoute'

export type OfflinePages = Record<string, PageLoader[]>

/** Prefetches the pages that must open without a network, once for each area entered. */
export function fetchOfflinePages(router: Router, pages: OfflinePages): void {
  const waiting = new Map(Object.entries(pages))

  async function fetchArea(): Promise<void> {
    const area = router.currentRoute.value.matched[0]?.path ?? ''
    const loaders = waiting.get(area)
    if (!loaders || isConnectivityImpaired()) return
    waiting.delete(area)
    for (const load of new Set(loaders)) {
      // Ignore failures: opening the page loads it again and handles the error.
      await load().catch(() => undefined)
      await new Promise<void>(whenIdle) // leaves time for the user's input between two files
    }
  }

  whenIdle(() => void fetchArea())
  router.afterEach(() => whenIdle(() => void fetchArea()))
}
