/*
 * Sends two kinds of signals: short beacons that name a stage or an error type, and POST requests
 * with the details of an error. `reportFrontendError` sends both, the beacon first. Neither is
 * sent while the browser says it is offline.
 */
import { sendBeacon } from '@/core/beacon'
import { isNative } from '@/core/platform'
import { getApiOrigin } from '@/core/settings'

import { redactReportText, stringifyRedacted } from './redaction'

const FRONTEND_ERRORS_PATH = '/api/v1.0/frontend-errors'
const APP_REPORT_VERSION = '1.1.0'

type ReportType =
  | 'window-error'
  | 'unhandled-rejection'
  | 'vue-error'
  | 'bootstrap-failure'
  | 'error-boundary'
  | 'preload-error'

type ReportFields = Record<string, string | number | undefined>

/**
 * Anything can be thrown: a value that is no `Error`, such as a string, becomes the message and
 * has no stack.
 */
export function describeError(error: unknown): { message: string; stack?: string } {
  return error instanceof Error
    ? { message: error.message, stack: error.stack }
    : { message: String(error) }
}

/** Reports a stage of the application's start, so that failed starts can be traced. */
export function sendLoadBeacon(event: string, extra: Record<string, string> = {}): void {
  if (navigator.onLine) sendBeacon({ b: event, ...extra })
}

/**
 * Leaves out the query and the fragment, then redacts the path: `/invite/abc?x=1` is reported as
 * `/invite/[redacted]` after the origin.
 */
function currentUrlForReport(): string {
  return redactReportText(location.origin + location.pathname)
}

async function send(type: ReportType, fields: ReportFields): Promise<void> {
  // `keepalive` lets the request finish when the page is closed. The common fields follow
  // `...fields`, so a caller can't overwrite them.
  await fetch(getApiOrigin() + FRONTEND_ERRORS_PATH, {
    method: 'POST',
    headers: { 'Content-Type': 'application/json' },
    body: stringifyRedacted({
      ...fields,
      type,
      appVersion: APP_REPORT_VERSION,
      runtime: isNative() ? 'native' : 'web',
      url: currentUrlForReport(),
      userAgent: navigator.userAgent,
      timestamp: new Date().toISOString(),
    }),
    keepalive: true,
  })
}

/** Fire and forget: no queue, no retry, and it never throws. */
export function postFrontendError(type: ReportType, fields: ReportFields): void {
  // Without the `catch`, a failed report would become an unhandled rejection, which would be
  // reported in turn.
  if (navigator.onLine) send(type, fields).catch(() => undefined)
}

export function reportFrontendError(type: ReportType, fields: ReportFields): void {
  sendLoadBeacon(`err:${type}`)
  postFrontendError(type, fields)
}
