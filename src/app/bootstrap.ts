/*
 * Starts the application: reads the configuration, creates the Vue application with its stores,
 * query client and router, waits for the first page and then mounts. The auth store is created
 * right after Pinia, since the request identity, the query client's scope and the sign-in callback
 * all depend on it. Files of the first page are requested early, so that they load beside the
 * configuration. Work that the first page can do without starts after mounting, partly in idle
 * moments.
 */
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
import { getTimeZone } from '@/core/timeZone'
import { registerMutationsAsUnsafeWork, runAsUnsafeWork } from '@/core/unsafeWork'
import { useAuthStore } from '@/identity/authStore'
import { fetchAdapterClass, hasOidcCallbackInUrl } from '@/identity/identityServer'
import { setRouteReplacer } from '@/identity/navigation'
import { readStoredWebTokens } from '@/identity/webTokenStorage'

import App from './App.vue'
import { sendLoadBeacon } from './errors/errorReports'
import { installComponentErrorHandler } from './errors/globalErrors'
import { waitForFirstPage } from './firstNavigation'
import { installGuardReverification } from './guardReverification'
import { endLeftSignals } from './leftSignals'
import { fetchOfflinePages } from './offlinePages'
import { createAppRouter } from './router'
import { fetchArea, offlinePages, routes } from './routes'
import { startWorkWhenSignedIn } from './signedInStart'
import { startWhenLoaded } from './startWhenLoaded'
import { sweepDevice } from './sweepDevice'
import { loadToasterOnUse, showErrorToast } from './toaster'

/** Milliseconds after which the first page has usually loaded its data. */
const DATA_TIME = 3000

function reportStart(durationMs: number): void {
  reportOperationalEvent({
    eventType: 'app_bootstrap_completed',
    reason: 'none',
    trigger: 'bootstrap',
    result: 'interactive',
    durationMs,
    attemptCount: 1,
  })
}

/**
 * No step here catches errors: when an awaited one rejects, the start ends there and the
 * application isn't mounted.
 */
export async function bootstrapApp(): Promise<void> {
  sendLoadBeacon('bootstrap-start')
  const shell = isNative() ? await (await import('./native/shell')).openShell() : undefined
  // A callback counts as signed in although its tokens aren't stored yet, so the files for a
  // signed-in user are requested in that case too.
  const hasCallback = isWeb() && hasOidcCallbackInUrl()
  const isSignedIn = hasCallback || readStoredWebTokens() !== null
  fetchArea(location.pathname, isSignedIn)
  // Awaited only further down, so that the adapter class and the time zone are prepared while the
  // configuration loads.
  const configuring = loadAppConfig(isSignedIn ? 1000 : undefined)
  if (isSignedIn) {
    fetchAdapterClass()
    getTimeZone() // every authenticated request sends it, and the browser's first lookup is slow
  }
  await configuring
  // If the configuration is slow to load, assume a dead network: cached pages then open without waiting.
  if (isSignedIn && isReadingAppConfig()) doubtServer()
  sendLoadBeacon('config-loaded', { source: getAppConfigSource() ?? 'unknown' })

  const application = createApp(App)
  installComponentErrorHandler(application)
  setErrorToaster(showErrorToast)
  // Has to come before `useAuthStore()`, which runs outside a component here and needs an active
  // Pinia.
  application.use(createPinia())
  const auth = useAuthStore()
  setIdentitySource(() => auth)

  // The scope is passed as a function, so it is read when needed and follows later changes of the
  // account.
  const queryClient = createAppQueryClient(() => auth.durableAuthorizationScopeId)
  registerMutationsAsUnsafeWork(queryClient)
  application.use(VueQueryPlugin, { queryClient })

  // Process the sign-in callback in the URL before the guards of the first page run.
  if (hasCallback) await runAsUnsafeWork(auth.init)
  const router = createAppRouter(routes)
  setRouteReplacer((path) => router.replace(path))
  // Installing the router starts the first navigation; without it, the wait on the next line would
  // not end.
  application.use(router)
  await waitForFirstPage(router)
  await shell?.follow(router)
  sendLoadBeacon('router-ready')

  installGuardReverification(router, queryClient)
  application.mount('#app')
  sendLoadBeacon('app-mounted')

  // Counts from the beginning of the page load, not of this function. It is read before the idle
  // callback, whose delay would otherwise be included.
  const startTime = Math.round(performance.now())
  whenIdle(() => reportStart(startTime))
  loadToasterOnUse()
  const startRecovery = (): void =>
    void startWhenLoaded(
      () => import('./recovery/runtime'),
      ({ startRuntimeRecovery }) => startRuntimeRecovery(router),
    )
  // The browser is idle also while the page waits for data, so wait a fixed time first.
  setTimeout(() => whenIdle(startRecovery), DATA_TIME)
  startWorkWhenSignedIn(queryClient)
  if (!shell) fetchOfflinePages(router, offlinePages) // native shells contain all files
  whenIdle(() => void sweepDevice())
  whenIdle(() => void endLeftSignals())
  shell?.finish(queryClient)
}
