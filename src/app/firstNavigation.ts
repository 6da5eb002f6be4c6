import {
  isNavigationFailure,
  NavigationFailureType,
  type RouteLocationNormalized,
  type Router,
} from 'vue-router'

import { isRouteLoader } from './lazyRoute'
import { isChunkLoadError } from './recovery/chunkErrors'
import { recoverFromMissingModule } from './recovery/missingModule'
import { hasNewerRelease } from './recovery/newerRelease'
import { createStandInPage } from './standInPage'

/** Replaces page components that couldn't be loaded, so that the rest of the application can start. */
function standInForMissing({ matched }: RouteLocationNormalized): void {
  for (const { components } of matched) {
    const load = components?.default
    if (components && isRouteLoader(load)) components.default = createStandInPage(load, true)
  }
}

/**
 * Waits for the first page. Resolves also when a guard has stopped the navigation (App.vue shows a page for
 * that) and when the page's file is missing; throws if a newer release has removed the file.
 */
export async function waitForFirstPage(router: Router): Promise<void> {
  let target: RouteLocationNormalized | undefined
  const stopWatching = router.onError((_error, to) => (target = to))
  try {
    await router.isReady()
  } catch (error) {
    if (isNavigationFailure(error, NavigationFailureType.aborted)) return
    if (!target || !isChunkLoadError(error) || (await hasNewerRelease())) throw error
    standInForMissing(target)
    await router.replace(target.fullPath)
  } finally {
    stopWatching()
    router.onError((error, to) => recoverFromMissingModule(error, to.fullPath))
  }
}
