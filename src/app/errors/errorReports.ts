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

export function describeError(error: unknown): { message: string; stack?: string } {
  return error instanceof Error
    ? { message: error.message, stack: error.stack }
    : { message: String(error) }
}

/** Marks a stage of loading, so that a start that never gets far can still be traced. */
export function sendLoadBeacon(event: string, extra: Record<string, string> = {}): void {
  if (navigator.onLine) sendBeacon({ b: event, ...extra })
}

function currentUrlForReport(): string {
  return redactReportText(location.origin + location.pathname)
}

async function send(type: ReportType, fields: ReportFields): Promise<void> {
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

/** Fire and forget: nothing is queued, retried or thrown. */
export function postFrontendError(type: ReportType, fields: ReportFields): void {
  if (navigator.onLine) send(type, fields).catch(() => undefined)
}

export function reportFrontendError(type: ReportType, fields: ReportFields): void {
  sendLoadBeacon(`err:${type}`)
  postFrontendError(type, fields)
}
