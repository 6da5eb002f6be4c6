/**
 * Lets the first screen stand sooner: what lies below it is laid out afterwards, a section a frame. Only for
 * whoever arrives at the top, since heights are guesses until then.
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
  // The whole text is there, and then has been painted.
  document.addEventListener(
    'readystatechange',
    () => requestAnimationFrame(() => setTimeout(layOutNext)),
    { once: true },
  )
}
