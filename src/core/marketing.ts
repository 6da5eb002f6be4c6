import { isRecord } from './isRecord'
import {
  ANONYMOUS_ID,
  createMarketingId,
  describeScreen,
  LAST_TOUCH_KEY,
  postMarketingEvent,
  SESSION_ID,
  type MarketingId,
} from './marketingFormat'
import {
  sanitizeMarketingId,
  sanitizeMarketingPath,
  sanitizeMarketingText,
  sanitizeMarketingUrl,
  sanitizeScreenDimension,
} from './marketingText'
import { isAndroid, isIOS, isNative, isStandalone } from './platform'
import { getApiOrigin, getAppOrigin } from './settings'
import { deviceValues } from './webStorage'

const LONGEST_LAST_TOUCH = 16_384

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

/** What the public page has stored about the visit: ids, landing page, referrer and campaign. */
function readLastTouch() {
  const stored = readStoredRecord(LAST_TOUCH_KEY)
  return {
    anonymousId: sanitizeMarketingId(stored.anonymousId),
    sessionId: sanitizeMarketingId(stored.sessionId),
    landingUrl: sanitizeMarketingUrl(stored.landingUrl, 2000),
    path: sanitizeMarketingPath(stored.path),
    referrer: sanitizeMarketingUrl(stored.referrer, 2000),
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

const getOrCreateMarketingId = (id: MarketingId): string =>
  sanitizeMarketingId(deviceValues.read(id.key)) ?? createMarketingId(id)

function getMarketingChannel(): string {
  if (isNative() && isAndroid()) return 'android'
  if (isNative() && isIOS()) return 'ios'
  return isStandalone() ? 'pwa' : 'web'
}

const getCurrentUrl = () =>
  sanitizeMarketingUrl(getAppOrigin() + location.pathname + location.search, 2000)

export interface MarketingEventData {
  ctaId?: string
  sectionId?: string
  properties?: Record<string, unknown>
}

function describeEvent(eventName: string, { ctaId, sectionId, properties }: MarketingEventData) {
  const touch = readLastTouch()
  const currentPath = sanitizeMarketingPath(location.pathname)
  return {
    eventName,
    anonymousId: touch.anonymousId ?? getOrCreateMarketingId(ANONYMOUS_ID),
    sessionId: touch.sessionId ?? getOrCreateMarketingId(SESSION_ID),
    pageUrl: touch.landingUrl ?? getCurrentUrl(),
    path: touch.path ?? currentPath,
    referrer: touch.referrer ?? sanitizeMarketingUrl(document.referrer, 2000),
    ...touch.campaign,
    ctaId: ctaId ?? touch.lastCtaId,
    sectionId: sectionId ?? null,
    ...describeScreen(),
    properties: {
      landingUrl: touch.landingUrl,
      currentUrl: getCurrentUrl(),
      currentPath,
      ...properties,
    },
  }
}

/** Never throws; failed events aren't repeated. */
export function trackMarketingEvent(
  eventName: string,
  data: MarketingEventData = {},
  { token }: { token?: string } = {},
): void {
  try {
    const body = JSON.stringify(describeEvent(eventName, data))
    const headers = token ? { Authorization: `Bearer ${token}` } : undefined
    postMarketingEvent(body, headers, getApiOrigin())
  } catch {
    // A lost event must not disturb the caller.
  }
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

/** The campaign, referrer and device of a new trainer; undefined if they can't be read. */
export function buildRegistrationAttribution(): RegistrationAttribution | undefined {
  try {
    return describeRegistration()
  } catch {
    return undefined
  }
}
