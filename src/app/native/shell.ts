import type { Router } from 'vue-router'

import { handInPlugins } from './plugins'

/** What starts in a native shell only. */
export async function openShell() {
  handInPlugins()
  return {
    /** The first page is on its way. */
    follow(_router: Router): void {},
    /** The first page stands, and nobody sees it yet. */
    async arrive(): Promise<void> {},
    /** People see the page. */
    finish(): void {},
  }
}
