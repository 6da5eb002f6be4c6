import {
  isNavigationFailure,
  NavigationFailureType,
  type RouteLocationNormalized,
  type Router,
} from 'vue-router'

import { isRouteLoader } from './lazyRoute'
import { isChunkLoadError } from './recovery/chunkErrors'
import { hasNewerRelease, recoverFromMissingModule } from './recovery/missingModule'
import { createStandInPage } from './standInPage'

/** The rest of the application needs nothing of the parts that could not be fetched. */
function standInForMissing({ matched }: RouteLocationNormalized): void {
  for (const { components } of matched) {
    const load = components?.default
    if (components && isRouteLoader(load)) components.default = createStandInPage(load, true)
  }
}

/**
 * Waits for the first page. A guard that stopped it is no failed start: the application shows what
 * the guard has to say. Nor is a missing file, unless a newer release has taken it away.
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
