import { describeScreen, MARKETING_EVENTS_URL, postMarketingEvent } from '@/core/marketingFormat'
import { sanitizeMarketingUrl } from '@/core/marketingText'

import { readDeepestScroll } from './scrollDepth'
import { currentActiveTimeMs } from './visibleTime'
import { describeArrival, visitor } from './visitor'

const describePage = () => ({
  ...visitor,
  pageUrl: sanitizeMarketingUrl(location.href, 2000),
  path: location.pathname,
  ...describeArrival(),
  scrollDepth: readDeepestScroll(),
  activeTimeMs: currentActiveTimeMs(),
  ...describeScreen(),
})

function queue(body: string): boolean {
  try {
    return navigator.sendBeacon(
      MARKETING_EVENTS_URL,
      new Blob([body], { type: 'application/json' }),
    )
  } catch {
    return false // `sendBeacon` is missing in some browsers, and some extensions remove it
  }
}

/** Reports an event. Its `fields` override those of the page. */
export function send(eventName: string, fields: Record<string, unknown> = {}): void {
  const body = JSON.stringify({ eventName, ...describePage(), ...fields })
  if (!queue(body)) postMarketingEvent(body)
}
