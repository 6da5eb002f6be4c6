/*
 * Supplies the ids and campaign data that accompany the beacon's events. `visitor` is computed
 * once on import, so an open page keeps its session id even beyond the half hour, while
 * `describeArrival` reads the address anew at each call. `rememberTouch` joins both with the last
 * click in one stored record.
 */
import { ANONYMOUS_ID, createMarketingId, LAST_TOUCH_KEY, SESSION_ID } from '@/core/marketingFormat'
import { sanitizeMarketingUrl } from '@/core/marketingText'
import { deviceValues } from '@/core/webStorage'

const SESSION_STARTED_KEY = 'palvano_marketing_session_started_at'
const SESSION_TTL_MS = 30 * 60_000

export const getAnonymousId = (): string =>
  deviceValues.read(ANONYMOUS_ID.key) || createMarketingId(ANONYMOUS_ID)

/** A session lasts half an hour from its start. Activity doesn't prolong it. */
export function getSessionId(): string {
  const stored = deviceValues.read(SESSION_ID.key)
  // Text gives NaN and an empty value 0. Both are falsy, so a session without a usable start is
  // replaced.
  const startedAt = Number(deviceValues.read(SESSION_STARTED_KEY))
  if (stored && startedAt && Date.now() - startedAt < SESSION_TTL_MS) return stored
  // The start must change along with the id, or the new session would inherit the expired start
  // and be replaced on the next load.
  deviceValues.write(SESSION_STARTED_KEY, String(Date.now()))
  return createMarketingId(SESSION_ID)
}

export const visitor = { anonymousId: getAnonymousId(), sessionId: getSessionId() }

export function describeArrival() {
  const query = new URLSearchParams(location.search)
  return {
    referrer: sanitizeMarketingUrl(document.referrer, 2000),
    utmSource: query.get('utm_source'),
    utmMedium: query.get('utm_medium'),
    utmCampaign: query.get('utm_campaign'),
    utmContent: query.get('utm_content'),
    utmTerm: query.get('utm_term'),
  }
}

/** Stores the visit for the application, which sends it when the visitor signs up. */
export function rememberTouch(click?: { lastCtaId: string | null; lastCtaHref: string }): void {
  // The whole record is overwritten, so a call without `click` also drops the link stored by an
  // earlier call.
  const touch = {
    ...visitor,
    landingUrl: sanitizeMarketingUrl(location.href, 2000),
    path: location.pathname,
    ...describeArrival(),
    ...click,
    lastSeenAt: new Date().toISOString(),
  }
  deviceValues.write(LAST_TOUCH_KEY, JSON.stringify(touch))
}
