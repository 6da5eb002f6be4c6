// All visitors load what is imported here; `npm run measure` fails when it is too much. Don't import
// `@vueuse/core`: the bundle would contain everything that any page uses of it.
import './oldestBrowsers' // before any library
import './ui/style.css'
import './ui/theme'
import { bootstrapApp } from './app/bootstrap'
import { describeError, reportFrontendError, sendLoadBeacon } from './app/errors/errorReports'
import { installGlobalErrorReports } from './app/errors/globalErrors'
import { isRecoveryPending } from './app/recovery/bootstrapReload'
import { setConsentDocumentLoader } from './identity/consent/consentDocument'

setConsentDocumentLoader(async () => (await import('./legal/legalContent')).CONSENT_FORMS_MARKDOWN)

async function start(): Promise<void> {
  try {
    sendLoadBeacon('main-loaded')
    installGlobalErrorReports()
    await bootstrapApp()
  } catch (error) {
    console.error('App bootstrap failed:', error)
    reportFrontendError('bootstrap-failure', describeError(error))
    // index.html shows a screen for each of these events.
    dispatchEvent(new Event(isRecoveryPending() ? 'palvano:updating' : 'palvano:start-failed'))
  }
}

// Not called directly: for requests started at the top level, browsers with open developer tools parse
// the whole script again to find their position.
queueMicrotask(start)
