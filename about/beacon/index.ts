import { LAST_TOUCH_KEY } from '@/core/marketingFormat'

import { measureScroll } from './scrollDepth'
import { wireSectionViews } from './sectionViews'
import { send } from './send'
import { followVisibility } from './visibleTime'
import { rememberTouch, visitor } from './visitor'

/**
 * Reports to the service how the page is read, and stores the visitor's campaign for the application.
 * Independent of the page's other scripts.
 */

const SCROLL_THRESHOLDS = new Set([25, 50, 75, 90, 100])

function handleScroll(): void {
  const deepest = measureScroll()
  for (const threshold of SCROLL_THRESHOLDS) {
    if (threshold > deepest) return
    SCROLL_THRESHOLDS.delete(threshold)
    send('landing_scroll_depth', { scrollDepth: threshold, properties: { threshold } })
  }
}

function handleClick({ target }: MouseEvent): void {
  const link = target instanceof Element ? target.closest('[data-analytics-cta]') : null
  if (!link) return
  const ctaId = link.getAttribute('data-analytics-cta') || null
  const href = link.getAttribute('href') ?? ''
  rememberTouch({ lastCtaId: ctaId, lastCtaHref: href })
  send('landing_cta_click', {
    ctaId,
    sectionId: link.closest('section[id]')?.id || null,
    properties: { href, text: (link.textContent ?? '').trim().slice(0, 120) },
  })
}

const reportEngagement = (reason: string): void =>
  send('landing_engagement', { scrollDepth: measureScroll(), properties: { reason } })

// Capturing, so that it runs before the page's own listeners and before a link is followed.
document.addEventListener('click', handleClick, true)
document.addEventListener('visibilitychange', () => {
  followVisibility()
  if (document.hidden) reportEngagement('visibility_hidden')
})
addEventListener('scroll', handleScroll, { passive: true })
addEventListener('pagehide', () => reportEngagement('pagehide'))

Object.assign(window, {
  PalvanoMarketing: { track: send, ...visitor, lastTouchKey: LAST_TOUCH_KEY },
})
rememberTouch()

addEventListener('load', () => {
  handleScroll()
  wireSectionViews()
  send('landing_page_view', { sectionId: 'hero', properties: { title: document.title } })
})
