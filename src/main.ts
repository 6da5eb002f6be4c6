import './ui/style.css'
import './ui/theme'
import { defineAsyncComponent } from 'vue'

import { bootstrapApp } from './app/bootstrap'
import { describeError, reportFrontendError, sendLoadBeacon } from './app/errors/errorReports'
import { installGlobalErrorReports } from './app/errors/globalErrors'
import { isRecoveryPending } from './app/recovery/bootstrapReload'
import { showLoadFailureScreen, showUpdatingSplash } from './app/recovery/fullPageScreens'
import { offlinePages, routes } from './app/routes'
import { setConsentDocumentLoader } from './identity/consent/consentDocument'
import AndroidPromoBanner from './runtime/AndroidPromoBanner.vue'

sendLoadBeacon('main-loaded')
installGlobalErrorReports()

const components = {
  AndroidPromoBanner, // small, and at the top of its pages: coming later, it would push them down
  AppDownloadChoice: defineAsyncComponent(() => import('./runtime/AppDownloadChoice.vue')),
  IosAppStoreBanner: defineAsyncComponent(() => import('./runtime/IosAppStoreBanner.vue')),
  AppStoreSidebarLink: defineAsyncComponent(() => import('./runtime/AppStoreSidebarLink.vue')),
  NotificationBell: defineAsyncComponent(() => import('./notifications/NotificationBell.vue')),
  ClientNotificationBell: defineAsyncComponent(
    () => import('./notifications/ClientNotificationBell.vue'),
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
