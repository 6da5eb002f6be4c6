import { isRecord } from './isRecord'
import {
  sanitizeMarketingId,
  sanitizeMarketingPath,
  sanitizeMarketingText,
  sanitizeMarketingUrl,
  sanitizeScreenDimension,
} from './marketingText'
import { isAndroid, isIOS, isNative, isStandalone } from './platform'
import { getTimeZone } from './timeZone'
import { deviceValues } from './webStorage'

const LAST_TOUCH_KEY = 'palvano_marketing_last_touch'
const LONGEST_LAST_TOUCH = 16_384
const ANONYMOUS_ID = { key: 'palvano_marketing_anonymous_id', prefix: 'anon' }
const SESSION_ID = { key: 'palvano_marketing_session_id', prefix: 'sess' }

function readStoredRecord(key: string): Record<string, unknown> {
  const text = deviceValues.read(key)
  if (!text || text.length > LONGEST_LAST_TOUCH) return {}
  try {
    const value: unknown = JSON.parse(text)
    return isRecord(value) ? value : {}
  } catch {
    return {}
  }
}

/** What the public site noted about the visitor's way here. */
function readLastTouch() {
  const stored = readStoredRecord(LAST_TOUCH_KEY)
  return {
    anonymousId: sanitizeMarketingId(stored.anonymousId),
    sessionId: sanitizeMarketingId(stored.sessionId),
    landingUrl: sanitizeMarketingUrl(stored.landingUrl, 2000, true),
    path: sanitizeMarketingPath(stored.path),
    referrer: sanitizeMarketingText(stored.referrer, 2000),
    lastCtaId: sanitizeMarketingId(stored.lastCtaId),
    campaign: {
      utmSource: sanitizeMarketingText(stored.utmSource, 100),
      utmMedium: sanitizeMarketingText(stored.utmMedium, 100),
      utmCampaign: sanitizeMarketingText(stored.utmCampaign, 200),
      utmContent: sanitizeMarketingText(stored.utmContent, 200),
      utmTerm: sanitizeMarketingText(stored.utmTerm, 200),
    },
  }
}

function getOrCreateMarketingId({ key, prefix }: { key: string; prefix: string }): string {
  const stored = sanitizeMarketingId(deviceValues.read(key))
  if (stored) return stored
  const bytes = [...crypto.getRandomValues(new Uint8Array(16))]
  const id = `${prefix}_${bytes.map((byte) => byte.toString(16).padStart(2, '0')).join('')}`
  deviceValues.write(key, id)
  return id
}

function getMarketingChannel(): string {
  if (isNative() && isAndroid()) return 'android'
  if (isNative() && isIOS()) return 'ios'
  return isStandalone() ? 'pwa' : 'web'
}

/** Without the fragment, which may carry a sign-in code. */
const getCurrentUrl = (): string => location.href.replace(/#.*$/, '')

export interface MarketingEventData {
  ctaId?: string
  sectionId?: string
  properties?: Record<string, unknown>
}

function describeEvent(eventName: string, { ctaId, sectionId, properties }: MarketingEventData) {
  const touch = readLastTouch()
  return {
    eventName,
    anonymousId: touch.anonymousId ?? getOrCreateMarketingId(ANONYMOUS_ID),
    sessionId: touch.sessionId ?? getOrCreateMarketingId(SESSION_ID),
    pageUrl: touch.landingUrl ?? getCurrentUrl(),
    path: touch.path ?? location.pathname,
    referrer: touch.referrer ?? (document.referrer || null),
    ...touch.campaign,
    ctaId: ctaId ?? touch.lastCtaId,
    sectionId: sectionId ?? null,
    screenWidth: screen.width,
    screenHeight: screen.height,
    viewportWidth: window.innerWidth,
    viewportHeight: window.innerHeight,
    language: navigator.language || null,
    timeZone: getTimeZone(),
    occurredAt: new Date().toISOString(),
    properties: {
      landingUrl: touch.landingUrl,
      currentUrl: getCurrentUrl(),
      currentPath: location.pathname,
      ...properties,
    },
  }
}

async function send(eventName: string, data: MarketingEventData, token?: string): Promise<void> {
  await fetch('/api/v1.0/marketing/events', {
    method: 'POST',
    headers: {
      'Content-Type': 'application/json',
      ...(token && { Authorization: `Bearer ${token}` }),
    },
    body: JSON.stringify(describeEvent(eventName, data)),
    credentials: 'same-origin',
    keepalive: true,
  })
}

/** Fire and forget: nothing is queued, retried or thrown. */
export function trackMarketingEvent(
  eventName: string,
  data: MarketingEventData = {},
  { token }: { token?: string } = {},
): void {
  send(eventName, data, token).catch(() => undefined)
}

function describeRegistration() {
  const touch = readLastTouch()
  return {
    client: {
      channel: getMarketingChannel(),
      screenWidth: sanitizeScreenDimension(screen.width),
      screenHeight: sanitizeScreenDimension(screen.height),
      viewportWidth: sanitizeScreenDimension(window.innerWidth),
      viewportHeight: sanitizeScreenDimension(window.innerHeight),
    },
    acquisition: {
      anonymousId: touch.anonymousId ?? getOrCreateMarketingId(ANONYMOUS_ID),
      sessionId: touch.sessionId ?? getOrCreateMarketingId(SESSION_ID),
      landingPath: touch.path ?? sanitizeMarketingPath(location.pathname) ?? '/',
      referrer: sanitizeMarketingUrl(touch.referrer ?? document.referrer, 500, false),
      ...touch.campaign,
      ctaId: touch.lastCtaId,
    },
  }
}

export type RegistrationAttribution = ReturnType<typeof describeRegistration>

/** How a new trainer came here; a registration never fails for want of it. */
export function buildRegistrationAttribution(): RegistrationAttribution | undefined {
  try {
    return describeRegistration()
  } catch {
    return undefined
  }
}
