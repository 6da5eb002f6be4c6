// All visitors load what is imported here, and `npm run measure` fails when it is too much. An import of
// `@vueuse/core` would bring all that the pages use of it.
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
    // `index.html` shows the screens for these events.
    dispatchEvent(new Event(isRecoveryPending() ? 'palvano:updating' : 'palvano:start-failed'))
  }
}

// Started in a function: for requests begun at the top level, a browser with open developer tools parses
// the whole script again to find their position.
queueMicrotask(start)
