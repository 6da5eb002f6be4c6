import { getTimeZone } from './timeZone'
import { deviceValues } from './webStorage'

export const MARKETING_EVENTS_URL = '/api/v1.0/marketing/events'
export const LAST_TOUCH_KEY = 'palvano_marketing_last_touch'

export interface MarketingId {
  key: string
  prefix: string
}

export const ANONYMOUS_ID: MarketingId = { key: 'palvano_marketing_anonymous_id', prefix: 'anon' }
export const SESSION_ID: MarketingId = { key: 'palvano_marketing_session_id', prefix: 'sess' }

function findRandomBytes(): Uint8Array {
  const bytes = new Uint8Array(16)
  return globalThis.crypto?.getRandomValues(bytes) ?? bytes.map(() => Math.random() * 256)
}

export function createMarketingId({ key, prefix }: MarketingId): string {
  const bytes = [...findRandomBytes()]
  const id = `${prefix}_${bytes.map((byte) => byte.toString(16).padStart(2, '0')).join('')}`
  deviceValues.write(key, id)
  return id
}

export const describeScreen = () => ({
  screenWidth: screen.width,
  screenHeight: screen.height,
  viewportWidth: window.innerWidth,
  viewportHeight: window.innerHeight,
  language: navigator.language || null,
  timeZone: getTimeZone(),
  occurredAt: new Date().toISOString(),
})

/** `keepalive` finishes the request even if the page is closed. */
export const postMarketingEvent = (
  body: string,
  headers?: Record<string, string>,
  apiOrigin = '',
): void => {
  fetch(apiOrigin + MARKETING_EVENTS_URL, {
    method: 'POST',
    headers: { 'Content-Type': 'application/json', ...headers },
    body,
    credentials: 'same-origin',
    keepalive: true,
  }).catch(() => undefined)
}
