import type { QueryClient } from '@tanstack/vue-query'
import type { Router } from 'vue-router'

import { whenIdle } from '@/core/idle'
import { useAuthStore } from '@/identity/authStore'
import { startShellSession } from '@/identity/shell/start'
import { startStagedFiles } from '@/media/stagedFiles'
import { capturePushTaps } from '@/notifications/pushTaps'
import { dropLeftToken } from '@/push/leftToken'
import { provideNativeShare } from '@/runtime/share'
import { installKeyboardScrollIntoView } from '@/ui/keyboard'
import { installSystemBars } from '@/ui/systemBars'

import { followForeground } from './foreground'
import { showIntro } from './intro/showIntro'
import { rememberLastRoute, type RestoredRoute } from './lastRoute'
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
  // The host page says what is wrong, and must be seen.
  addEventListener('palvano:start-failed', hideSplash)
  addEventListener('palvano:updating', hideSplash)
  const launching = readLaunch()
  let restored: RestoredRoute | null = null
  await startShellSession(sessionPlugins)

  return {
    /** Before the first page is looked for; what it gives is done before anybody sees that page. */
    follow(router: Router): () => Promise<void> {
      const auth = useAuthStore()
      const restoreLastRoute = rememberLastRoute(router, () => auth.durableAuthorizationScopeId)
      return async () => {
        const closeSignIn = (): void =>
          void sessionPlugins.authSession.cancel().catch(() => undefined)
        const [isOpenedByLink] = await Promise.all([
          followLinks(router, { app: App, closeSignIn }),
          followForeground(App, auth),
        ])
        installKeyboardScrollIntoView()
        if (!isOpenedByLink) restored = await restoreLastRoute()
      }
    },
    finish(queryClient: QueryClient): void {
      dropLeftToken()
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
