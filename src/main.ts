import './ui/style.css'
import './ui/theme'
import { bootstrapApp } from './app/bootstrap'
import { describeError, reportFrontendError, sendLoadBeacon } from './app/errors/errorReports'
import { installGlobalErrorReports } from './app/errors/globalErrors'
import { isRecoveryPending } from './app/recovery/bootstrapReload'
import { setConsentDocumentLoader } from './identity/consent/consentDocument'

sendLoadBeacon('main-loaded')
installGlobalErrorReports()

setConsentDocumentLoader(async () => (await import('./legal/legalContent')).CONSENT_FORMS_MARKDOWN)

bootstrapApp().catch((error: unknown) => {
  console.error('App bootstrap failed:', error)
  reportFrontendError('bootstrap-failure', describeError(error))
  // The host page has the screens for it.
  dispatchEvent(new Event(isRecoveryPending() ? 'palvano:updating' : 'palvano:start-failed'))
})
