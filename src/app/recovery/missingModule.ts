import { isOffline } from '@/core/connectivity'
import { hasUnsafeWork } from '@/core/unsafeWork'

import { getRecoveryHandler, scheduleBootstrapReload } from './bootstrapReload'
import { readBuildId } from './buildId'
import { isChunkLoadError } from './chunkErrors'

async function askUser(reload: () => void): Promise<void> {
  try {
    const { recoverSection } = await import('./runtime')
    recoverSection(reload)
  } catch {
    // It is missing too until the page was idle: the next try may find it.
  }
}

/** What is missing here may have moved on with it. */
export async function hasNewerRelease(): Promise<boolean> {
  const buildId = readBuildId()
  try {
    const { readPublishedBuildId } = await import('./releaseMarker')
    const published = buildId && (await readPublishedBuildId(buildId))
    return Boolean(published) && published !== buildId
  } catch {
    return false
  }
}

/** The server may have moved on to another release: a reload brings its modules. */
export function recoverFromMissingModule(error: unknown, path: string): void {
  if (!navigator.onLine || isOffline() || !isChunkLoadError(error)) return
  // With a fragment the browser might only scroll; alone, a path like "//host" would name another host.
  const reload = (): void => location.assign(location.origin + path.replace(/#.*$/, ''))
  const handler = getRecoveryHandler()
  if (handler) return handler.recoverSection(reload)
  if (!hasUnsafeWork() && scheduleBootstrapReload('chunk-error', reload)) return
  void askUser(reload)
}
