/*
 * Sends one view event for each section id when the section comes into view. An
 * IntersectionObserver hands its entries to `report`, while a MutationObserver looks for newly
 * added sections. `observed` remembers elements and `reported` remembers ids, so a replaced
 * element with a known id is watched but not sent again.
 */
import { send } from './send'

const observed = new WeakSet<Element>()
const reported = new Set<string>()

function report({ target, isIntersecting, intersectionRatio }: IntersectionObserverEntry): void {
  if (!isIntersecting || reported.has(target.id)) return
  reported.add(target.id)
  const ratio = Math.round(intersectionRatio * 100) / 100
  send('landing_section_view', { sectionId: target.id, properties: { ratio } })
}

/** Reports each section with an id once. Sections added during the first seconds are included. */
export function wireSectionViews(): void {
  if (!('IntersectionObserver' in window)) return
  const observer = new IntersectionObserver((entries) => entries.forEach(report), {
    threshold: 0.1,
  })
  function observeNewSections(): void {
    for (const section of document.querySelectorAll('section[id]:not([id=""])')) {
      if (observed.has(section)) continue
      observed.add(section)
      observer.observe(section)
    }
  }
  observeNewSections()
  const changes = new MutationObserver(observeNewSections)
  changes.observe(document.body, { childList: true, subtree: true })
  // Only the search for new sections ends after five seconds. Those already observed can still be
  // reported later.
  setTimeout(() => changes.disconnect(), 5000)
}
