import type { Router } from 'vue-router'

import { startShellSession } from '@/identity/shell/start'
import { startStagedFiles } from '@/media/stagedFiles'
import { capturePushTaps } from '@/notifications/pushTaps'
import { dropLeftToken } from '@/push/leftToken'

import { handInPlugins, sessionPlugins } from './plugins'

/** What starts in a native shell only. */
export async function openShell() {
  handInPlugins()
  void capturePushTaps()
  await startShellSession(sessionPlugins)
  return {
    /** The first page is on its way. */
    follow(_router: Router): void {},
    /** The first page stands, and nobody sees it yet. */
    async arrive(): Promise<void> {},
    /** People see the page. */
    finish(): void {
      dropLeftToken()
      startStagedFiles().catch(() => undefined) // whoever sends a file starts it again
    },
  }
}
