/*
 * Turns errors that no other code has handled into reports, from window events, rejected promises,
 * Vite's preloads and Vue components. Except for preloads, errors caused by a change of the
 * request identity are dropped first. Component errors also show a toast, since the user may be
 * looking at a broken page.
 */
import type { App } from 'vue'

import { showApiErrorToast } from '@/core/errorToast'
import { isRequestIdentityChangedError } from '@/core/identityChange'

import { isChunkLoadError } from '../recovery/chunkErrors'
import { describeError, reportFrontendError } from './errorReports'

const LEAVING_MS = 1000

/** Waits before reporting: Safari and Firefox abort running requests with errors when a page is left. */
function tellUnlessLeaving(error: unknown, tell: () => void): void {
  // If the page is gone within this second, the timer doesn't fire and nothing is reported. Other
  // errors are told at once, as they don't come from leaving.
  if (isChunkLoadError(error)) setTimeout(tell, LEAVING_MS)
  else tell()
}

function reportWindowError({ error, message, filename, lineno, colno }: ErrorEvent): void {
  if (isRequestIdentityChangedError(error)) return
  // The event may carry no `Error`, for instance when a script of another origin fails; the
  // message and the position are then all there is.
  const stack = error instanceof Error ? error.stack : undefined
  reportFrontendError('window-error', { message, filename, lineno, colno, stack })
}

function reportRejection(event: PromiseRejectionEvent): void {
  // `preventDefault` also keeps the browser from logging the rejection to the console.
  if (isRequestIdentityChangedError(event.reason)) return event.preventDefault()
  const { message, stack } = describeError(event.reason)
  tellUnlessLeaving(event.reason, () =>
    reportFrontendError('unhandled-rejection', { reason: message, stack }),
  )
}

/** Only reports the failed preload; the code that imports the module handles the failure. */
function reportPreload({ payload }: VitePreloadErrorEvent): void {
  tellUnlessLeaving(payload, () => reportFrontendError('preload-error', describeError(payload)))
}

/**
 * A second call changes nothing, because the browser registers the same function only once for an
 * event.
 */
export function installGlobalErrorReports(): void {
  window.addEventListener('vite:preloadError', reportPreload)
  window.addEventListener('error', reportWindowError)
  window.addEventListener('unhandledrejection', reportRejection)
}

/** Handles component errors that no ErrorBoundary has caught. */
export function installComponentErrorHandler(application: App): void {
  application.config.errorHandler = (error, _component, info) => {
    if (isRequestIdentityChangedError(error)) return
    tellUnlessLeaving(error, () => {
      // Vue leaves logging to the handler once one is set, so without this line the console would
      // stay silent.
      console.error('[app] Unhandled component error:', error)
      reportFrontendError('vue-error', { ...describeError(error), info })
      showApiErrorToast(error)
    })
  }
}
