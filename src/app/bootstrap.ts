import { VueQueryPlugin } from '@tanstack/vue-query'
import { createPinia } from 'pinia'
import { createApp } from 'vue'

import { getAppConfigSource, isReadingAppConfig, loadAppConfig } from '@/core/config'
import { doubtServer } from '@/core/connectivity'
import { setErrorToaster } from '@/core/errorToast'
import { setIdentitySource } from '@/core/http'
import { whenIdle } from '@/core/idle'
import { reportOperationalEvent } from '@/core/operationalEvents'
import { isNative, isWeb } from '@/core/platform'
import { createAppQueryClient } from '@/core/queryClient'
import { requestPersistentStorage } from '@/core/queryPersistence'
import { getTimeZone } from '@/core/timeZone'
import { registerMutationsAsUnsafeWork, runAsUnsafeWork } from '@/core/unsafeWork'
import { useAuthStore } from '@/identity/authStore'
import { hasOidcCallbackInUrl } from '@/identity/identityServer'
import { setRouteReplacer } from '@/identity/navigation'
import { readStoredWebTokens } from '@/identity/webTokenStorage'

import App from './App.vue'
import { sendLoadBeacon } from './errors/errorReports'
import { installComponentErrorHandler } from './errors/globalErrors'
import { waitForFirstPage } from './firstNavigation'
import { installGuardReverification } from './guardReverification'
import { fetchOfflinePages } from './offlinePages'
import { createAppRouter } from './router'
import { fetchArea, offlinePages, routes } from './routes'
import { startWorkWhenSignedIn } from './signedInStart'
import { startWhenLoaded } from './startWhenLoaded'
import { sweepDevice } from './sweepDevice'
import { hideErrorToast, loadToasterOnUse, showErrorToast } from './toaster'

/** By then the first page has what it asked for. */
const DATA_TIME = 3000

function reportStart(): void {
  reportOperationalEvent({
    eventType: 'app_bootstrap_completed',
    reason: 'none',
    trigger: 'bootstrap',
    result: 'interactive',
    durationMs: Math.round(performance.now()),
    attemptCount: 1,
  })
}

export async function bootstrapApp(): Promise<void> {
  sendLoadBeacon('bootstrap-start')
  const shell = isNative() ? await (await import('./native/shell')).openShell() : undefined
  const hasCallback = isWeb() && hasOidcCallbackInUrl()
  const isSignedIn = hasCallback || readStoredWebTokens() !== null
  fetchArea(location.pathname, isSignedIn)
  const configuring = loadAppConfig(isSignedIn ? 1000 : undefined)
  // Every request of signed-in people names it, and the first answer takes the browser a while.
  if (isSignedIn) getTimeZone()
  await configuring
  // Some networks are there and carry nothing: what the device holds opens without them.
  if (isSignedIn && isReadingAppConfig()) doubtServer()
  sendLoadBeacon('config-loaded', { source: getAppConfigSource() ?? 'unknown' })

  const application = createApp(App)
  installComponentErrorHandler(application)
  setErrorToaster(showErrorToast, hideErrorToast)
  application.use(createPinia())
  const auth = useAuthStore()
  setIdentitySource(() => auth)

  const queryClient = createAppQueryClient(() => auth.durableAuthorizationScopeId)
  registerMutationsAsUnsafeWork(queryClient)
  application.use(VueQueryPlugin, { queryClient })

  // The guards of the first page must find the sign-in that the address brings along.
  if (hasCallback) await runAsUnsafeWork(auth.init)
  const router = createAppRouter(routes)
  setRouteReplacer((path) => router.replace(path))
  application.use(router)
  await waitForFirstPage(router)
  await shell?.follow(router)
  sendLoadBeacon('router-ready')

  installGuardReverification(router, queryClient)
  application.mount('#app')
  sendLoadBeacon('app-mounted')

  whenIdle(reportStart)
  loadToasterOnUse()
  const startRecovery = (): void =>
    void startWhenLoaded(
      () => import('./recovery/runtime'),
      ({ startRuntimeRecovery }) => startRuntimeRecovery(router),
    )
  // A page that waits for its data is idle too, and should not wait for this.
  setTimeout(() => whenIdle(startRecovery), DATA_TIME)
  startWorkWhenSignedIn(queryClient)
  if (!shell) fetchOfflinePages(router, offlinePages) // a shell brings them along
  void requestPersistentStorage()
  whenIdle(() => void sweepDevice())
  shell?.finish(queryClient)
}
