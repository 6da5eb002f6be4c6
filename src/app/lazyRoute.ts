import type { Component } from 'vue'

import { isOffline, probeServer } from '@/core/connectivity'

import { isRecoveryPending } from './recovery/bootstrapReload'
import { isChunkLoadError } from './recovery/chunkErrors'
import { createStandInPage } from './standInPage'

interface PageModule {
  default: Component
  /** Loads the page's cached data from the device; the page is shown after that. */
  restore?: () => Promise<void>
}

export type PageLoader = () => Promise<PageModule>

type RouteLoader = () => Promise<Component>

const routeLoaders = new WeakSet<object>()

/** Whether a route's component isn't loaded yet: the router replaces loaders with the loaded page. */
export const isRouteLoader = (component: unknown): component is RouteLoader =>
  typeof component === 'function' && routeLoaders.has(component)

const wait = (milliseconds: number): Promise<void> =>
  new Promise((resolve) => setTimeout(resolve, milliseconds))

/**
 * Safari repeats the failure of a lost preload, even on a new page, until the file is read in another way.
 */
function readPreloadsAnew(): void {
  for (const { href } of document.querySelectorAll<HTMLLinkElement>('link[rel=modulepreload]')) {
    fetch(href).catch(() => undefined) // the next attempt tells
  }
}

/**
 * Loads a page with retries. Without a connection the route gets a stand-in page, which loads the real one
 * when the connection is back.
 */
export function loadRouteComponent(
  loadPage: PageLoader,
  retries = 2,
  baseDelayMs = 500,
): RouteLoader {
  const createStandIn = (): Component =>
    createStandInPage(loadRouteComponent(loadPage, retries, baseDelayMs))

  const attempt = async (failures: number): Promise<Component> => {
    try {
      const { default: page, restore } = await loadPage()
      await restore?.()
      return page
    } catch (error) {
      if (!isChunkLoadError(error)) throw error
      if (isOffline()) return createStandIn()
      if (isRecoveryPending()) throw error
      if (failures === retries) {
        if (await probeServer(true)) throw error // the server answers, so a newer release has removed the file
        return createStandIn()
      }
      readPreloadsAnew()
      await wait(baseDelayMs * 2 ** failures)
      return attempt(failures + 1)
    }
  }
  const load: RouteLoader = () => attempt(0)
  routeLoaders.add(load)
  return load
}
