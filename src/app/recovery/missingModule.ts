import { isOffline } from '@/core/connectivity'
import { hasUnsafeWork } from '@/core/unsafeWork'

import { getRecoveryHandler, scheduleBootstrapReload } from './bootstrapReload'
import { isChunkLoadError } from './chunkErrors'

async function askUser(reload: () => void): Promise<void> {
  try {
    const { recoverSection } = await import('./runtime')
    recoverSection(reload)
  } catch {
    // The recovery code can't be loaded either; the next attempt may succeed.
  }
}

/** Reloads the page if a module is missing, since a newer release may have removed it. */
export function recoverFromMissingModule(error: unknown, path: string): void {
  if (!navigator.onLine || isOffline() || !isChunkLoadError(error)) return
  // Remove the fragment, with which the browser might only scroll. Add the origin, as a path like "//host"
  // would name another host.
  const reload = (): void => location.assign(location.origin + path.replace(/#.*$/, ''))
  const handler = getRecoveryHandler()
  if (handler) return handler.recoverSection(reload)
  if (!hasUnsafeWork() && scheduleBootstrapReload('chunk-error', reload)) return
  void askUser(reload)
}
