import { isNavigationFailure, NavigationFailureType, type Router } from 'vue-router'

/**
 * Waits for the first page. A guard that stopped it is no failed start: the application shows what
 * the guard has to say.
 */
export async function waitForFirstPage(router: Router): Promise<void> {
  try {
    await router.isReady()
  } catch (error) {
    if (!isNavigationFailure(error, NavigationFailureType.aborted)) throw error
  }
}
