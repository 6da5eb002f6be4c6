import type { Router } from 'vue-router'

import { isConnectivityImpaired } from '@/core/connectivity'
import { whenIdle } from '@/core/idle'

import type { PageLoader } from './lazyRoute'

export type OfflinePages = Record<string, PageLoader[]>

/** Fetches ahead, once for each area that is entered, what it must open without a network. */
export function fetchOfflinePages(router: Router, pages: OfflinePages): void {
  const waiting = new Map(Object.entries(pages))

  async function fetchArea(): Promise<void> {
    const area = router.currentRoute.value.matched[0]?.path ?? ''
    const loaders = waiting.get(area)
    if (!loaders || isConnectivityImpaired()) return
    waiting.delete(area)
    for (const load of new Set(loaders)) {
      // Whoever opens the page tries again and deals with the failure.
      await load().catch(() => undefined)
      await new Promise<void>(whenIdle) // people press and type meanwhile
    }
  }

  whenIdle(() => void fetchArea())
  router.afterEach(() => whenIdle(() => void fetchArea()))
}
