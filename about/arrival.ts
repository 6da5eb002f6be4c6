/**
 * Shows the first screen sooner by laying out the other sections later, one in each frame. Only for
 * visitors at the top of the page: until then the sections' heights are estimates.
 */
export function layOutLater(): void {
  const [visit] = performance.getEntriesByType('navigation')
  const isAtTop = visit instanceof PerformanceNavigationTiming && visit.type === 'navigate'
  if (!isAtTop || location.hash) return
  const root = document.documentElement
  root.classList.add('is-arriving')

  const layOutNext = (): void => {
    const section = document.querySelector('section ~ section:not([data-laid-out])')
    if (!section) return root.classList.remove('is-arriving')
    section.setAttribute('data-laid-out', '')
    requestAnimationFrame(layOutNext)
  }
  // After the document was parsed and painted.
  document.addEventListener(
    'readystatechange',
    () => requestAnimationFrame(() => setTimeout(layOutNext)),
    { once: true },
  )
}
