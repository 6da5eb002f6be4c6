import './ui/style.css'
import './ui/theme'
import { defineAsyncComponent } from 'vue'

import { setConsentDocumentLoader } from './identity/consent/consentDocument'
import { offlinePages, routes } from './routes'
import AndroidPromoBanner from './runtime/distribution/AndroidPromoBanner.vue'
import { bootstrapApp } from './shell/bootstrap'
import { describeError, reportFrontendError, sendLoadBeacon } from './shell/errors/errorReports'
import { installGlobalErrorReports } from './shell/errors/globalErrors'
import { isRecoveryPending } from './shell/recovery/bootstrapReload'
import { showLoadFailureScreen, showUpdatingSplash } from './shell/recovery/fullPageScreens'

sendLoadBeacon('main-loaded')
installGlobalErrorReports()

const components = {
  AndroidPromoBanner, // small, and at the top of its pages: coming later, it would push them down
  AppDownloadChoice: defineAsyncComponent(
    () => import('./runtime/distribution/AppDownloadChoice.vue'),
  ),
  IosAppStoreBanner: defineAsyncComponent(
    () => import('./runtime/distribution/IosAppStoreBanner.vue'),
  ),
  AppStoreSidebarLink: defineAsyncComponent(
    () => import('./runtime/distribution/AppStoreSidebarLink.vue'),
  ),
  NotificationBell: defineAsyncComponent(
    () => import('./runtime/notifications/NotificationBell.vue'),
  ),
  ClientNotificationBell: defineAsyncComponent(
    () => import('./runtime/notifications/ClientNotificationBell.vue'),
  ),
  ContinueWorkoutBanner: defineAsyncComponent(() => import('./workout/ContinueWorkoutBanner.vue')),
}

setConsentDocumentLoader(async () => (await import('./legal/legalContent')).CONSENT_FORMS_MARKDOWN)

bootstrapApp({ routes, offlinePages, components }).catch((error: unknown) => {
  console.error('App bootstrap failed:', error)
  reportFrontendError('bootstrap-failure', describeError(error))
  if (isRecoveryPending()) showUpdatingSplash()
  else showLoadFailureScreen()
})
