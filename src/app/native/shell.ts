import type { QueryClient } from '@tanstack/vue-query'
import type { Router } from 'vue-router'

import { doubtServer, probeServer } from '@/core/connectivity'
import { whenIdle } from '@/core/idle'
import { endsWithin } from '@/core/timeout'
import { moveReceiptToShell } from '@/identity/account-deletion/receiptPlace'
import { useAuthStore } from '@/identity/authStore'
import { readProfileHint } from '@/identity/profileHint'
import { closeSignInWindow } from '@/identity/shell/signInWindow'
import { startShellSession } from '@/identity/shell/start'
import { readStoredWebTokens } from '@/identity/webTokenStorage'
import { receivePhoto, type AwaitingDraft } from '@/media/restoredPhoto'
import { keepStagedFile, startStagedFiles } from '@/media/stagedFiles'
import { capturePushTaps } from '@/notifications/pushTaps'
import { dropLeftToken } from '@/push/leftToken'
import { provideNativeShare } from '@/runtime/share'
import { installKeyboardScrollIntoView } from '@/ui/keyboard'
import { installSystemBars } from '@/ui/systemBars'

import { followForeground } from './foreground'
import { showIntro } from './intro/showIntro'
import { findLastPage, rememberRoutes, restoreLastRoute, type RestoredRoute } from './lastRoute'
import { classifyNativeLaunch, readNativeLaunchInfo, reportNativeLaunch } from './launch'
import { followLinks } from './links'
import { openOwnPagesOver } from './ownPages'
import { App, handInPlugins, PalvanoSystemUi, sessionPlugins, SplashScreen } from './plugins'
import { nativeShare } from './share'
import { paintSystemBars } from './systemBars'

const keepPhoto = (photo: File, { place, setNumber }: AwaitingDraft): Promise<void> =>
  keepStagedFile(photo, place, { setNumber })

const hideSplash = (): void => {
  SplashScreen.hide({ fadeOutDuration: 200 }).catch((error: unknown) =>
    console.warn('SplashScreen.hide failed:', error),
  )
}

/** Milliseconds within which the server must answer at the start. */
const NETWORK_TIME = 1000

/** Assumes a dead network when the server is slow to answer, so that cached pages open without waiting. */
async function doubtSlowNetwork(): Promise<void> {
  const tokens = readStoredWebTokens()
  if (!tokens || !readProfileHint(tokens.ownerIdentityId)) return
  if (!(await endsWithin(probeServer(), NETWORK_TIME))) doubtServer()
}

async function readLaunch() {
  const info = await readNativeLaunchInfo(PalvanoSystemUi.getLaunchInfo)
  return info && { info, kind: classifyNativeLaunch(info) }
}

/** The steps of the start that are needed only in a native shell, in their order. */
export async function openShell() {
  handInPlugins()
  void capturePushTaps()
  provideNativeShare(nativeShare)
  openOwnPagesOver()
  void App.addListener('appRestoredResult', (result) => receivePhoto(result, keepPhoto))
  installSystemBars((theme) => void paintSystemBars(theme))
  const launching = readLaunch()
  let restored: RestoredRoute | null = null
  await startShellSession({
    ...sessionPlugins,
    hasStartedBefore: async () => ((await launching)?.info.previousExit ?? 'none') !== 'none',
  })
  await doubtSlowNetwork()

  return {
    /** Called after the first route is resolved and before the application is mounted. */
    async follow(router: Router): Promise<void> {
      const auth = useAuthStore()
      const getScope = (): string | null => auth.durableAuthorizationScopeId
      const closeSignIn = (): void => closeSignInWindow(sessionPlugins)
      const canRestore = (): boolean => findLastPage(router, getScope()) !== null
      const [isOpenedByLink] = await Promise.all([
        followLinks(router, { app: App, closeSignIn, canRestore }),
        followForeground(App, auth),
      ])
      installKeyboardScrollIntoView()
      if (!isOpenedByLink) restored = await restoreLastRoute(router, getScope())
      rememberRoutes(router, getScope)
    },
    finish(queryClient: QueryClient): void {
      dropLeftToken()
      moveReceiptToShell().catch(() => undefined) // tried again at the next start
      startStagedFiles().catch(() => undefined) // started again by the next upload
      whenIdle(async () => {
        const launch = await launching
        if (launch) reportNativeLaunch(launch.info, launch.kind, restored)
      })
      // The intro film replaces the native splash screen, so hide that only when the film is shown.
      showIntro(queryClient)
        .catch(() => undefined)
        .finally(hideSplash)
    },
  }
}
