/*
 * Sends a small report about the client's state to the service, without making the caller wait or
 * handle errors. A report is dropped while connectivity is impaired; otherwise the event is
 * completed with facts about the platform, its numbers are brought into range, and it is posted as
 * JSON.
 */
import { getApiUrl, getAppConfigSource } from './config'
import { isConnectivityImpaired } from './connectivity'
import { isAndroid, isIOS, isNative, isStandalone } from './platform'

/** Reports how the application has started, resumed or recovered, without personal data. */
export interface ClientOperationalEvent {
  eventType: string
  code?: string
  reason: string
  trigger: string
  result: string
  durationMs?: number
  attemptCount?: number
}

const LONGEST_DURATION = 7 * 24 * 60 * 60 * 1000

/**
 * The native shell is asked about first, since the checks for Android and iOS serve browsers too.
 */
function getOperationalPlatform(): string {
  if (isNative()) return isAndroid() ? 'android_native' : isIOS() ? 'ios_native' : 'unknown'
  if (isIOS()) return isStandalone() ? 'ios_pwa' : 'ios_browser'
  return isAndroid() ? 'android_browser' : 'desktop_browser'
}

/**
 * `||` also replaces NaN by the lowest value; `Math.max` and `Math.min` would pass it on.
 */
const clamp = (value: number | undefined, lowest: number, highest: number): number =>
  Math.min(Math.max(value || lowest, lowest), highest)

function describe(event: ClientOperationalEvent) {
  const { eventType, code, reason, trigger, result, durationMs, attemptCount } = event
  return {
    eventType,
    code,
    reason,
    trigger,
    result,
    platform: getOperationalPlatform(),
    navigatorOnline: navigator.onLine,
    standalone: isStandalone(),
    serviceWorkerControlled: Boolean(navigator.serviceWorker?.controller),
    configSource: getAppConfigSource() ?? 'unknown',
    durationMs: clamp(durationMs, 0, LONGEST_DURATION),
    attemptCount: clamp(attemptCount, 1, 100),
  }
}

async function send(event: ClientOperationalEvent): Promise<void> {
  // `keepalive` lets the request outlive the page. An answer with an error status doesn't reject,
  // and nobody looks at it.
  await fetch(`${getApiUrl()}/client-operational-events`, {
    method: 'POST',
    headers: { 'Content-Type': 'application/json' },
    body: JSON.stringify(describe(event)),
    cache: 'no-store',
    credentials: 'omit',
    referrerPolicy: 'no-referrer',
    keepalive: true,
  })
}

/** Never throws; failed events aren't repeated. */
export function reportOperationalEvent(event: ClientOperationalEvent): void {
  if (isConnectivityImpaired()) return
  // `send` is async, so even an error thrown while the event is described ends in this `catch`.
  send(event).catch(() => undefined)
}
