import type { QueryClient } from '@tanstack/vue-query'
import type { Router } from 'vue-router'

import { doubtServer, probeServer } from '@/core/connectivity'
import { whenIdle } from '@/core/idle'
import { endsWithin } from '@/core/timeout'
import { moveReceiptToShell } from '@/identity/account-deletion/receiptPlace'
import { useAuthStore } from '@/identity/authStore'
import { readProfileHint } from '@/identity/profileHint'
import { startShellSession } from '@/identity/shell/start'
import { readStoredWebTokens } from '@/identity/webTokenStorage'
import { startStagedFiles } from '@/media/stagedFiles'
import { capturePushTaps } from '@/notifications/pushTaps'
import { dropLeftToken } from '@/push/leftToken'
import { provideNativeShare } from '@/runtime/share'
import { installKeyboardScrollIntoView } from '@/ui/keyboard'
import { installSystemBars } from '@/ui/systemBars'

import { followForeground } from './foreground'
import { showIntro } from './intro/showIntro'
import { rememberRoutes, restoreLastRoute, type RestoredRoute } from './lastRoute'
import { classifyNativeLaunch, readNativeLaunchInfo, reportNativeLaunch } from './launch'
import { followLinks } from './links'
import { App, handInPlugins, PalvanoSystemUi, sessionPlugins, SplashScreen } from './plugins'
import { nativeShare } from './share'
import { paintSystemBars } from './systemBars'

const hideSplash = (): void => {
  SplashScreen.hide({ fadeOutDuration: 200 }).catch((error: unknown) =>
    console.warn('SplashScreen.hide failed:', error),
  )
}

/** How long a network may take to show that it carries anything. */
const NETWORK_TIME = 1000

/** Some are there and carry nothing: what the device holds of a person opens without them. */
async function doubtSlowNetwork(): Promise<void> {
  const tokens = readStoredWebTokens()
  if (!tokens || !readProfileHint(tokens.ownerIdentityId)) return
  if (!(await endsWithin(probeServer(), NETWORK_TIME))) doubtServer()
}

async function readLaunch() {
  const info = await readNativeLaunchInfo(PalvanoSystemUi.getLaunchInfo)
  return info && { info, kind: classifyNativeLaunch(info) }
}

/** What a start does in a native shell only, in the order of its steps. */
export async function openShell() {
  handInPlugins()
  void capturePushTaps()
  provideNativeShare(nativeShare)
  installSystemBars((theme) => void paintSystemBars(theme))
  const launching = readLaunch()
  let restored: RestoredRoute | null = null
  await startShellSession({
    ...sessionPlugins,
    hasStartedBefore: async () => ((await launching)?.info.previousExit ?? 'none') !== 'none',
  })
  await doubtSlowNetwork()

  return {
    /** Once the first page is found, and before anybody sees it. */
    async follow(router: Router): Promise<void> {
      const auth = useAuthStore()
      const closeSignIn = (): void =>
        void sessionPlugins.authSession.cancel().catch(() => undefined)
      const [isOpenedByLink] = await Promise.all([
        followLinks(router, { app: App, closeSignIn }),
        followForeground(App, auth),
      ])
      installKeyboardScrollIntoView()
      const getScope = (): string | null => auth.durableAuthorizationScopeId
      if (!isOpenedByLink) restored = await restoreLastRoute(router, getScope())
      rememberRoutes(router, getScope)
    },
    finish(queryClient: QueryClient): void {
      dropLeftToken()
      moveReceiptToShell().catch(() => undefined) // the next start tries again
      startStagedFiles().catch(() => undefined) // whoever sends a file starts it again
      whenIdle(async () => {
        const launch = await launching
        if (launch) reportNativeLaunch(launch.info, launch.kind, restored)
      })
      // The film takes the place of the phone's own picture.
      showIntro(queryClient)
        .catch(() => undefined)
        .finally(hideSplash)
    },
  }
}
