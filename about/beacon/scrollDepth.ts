let deepest = 0

/** How far the visitor has scrolled at most, in percent of the page. */
export const readDeepestScroll = (): number => deepest

export function measureScroll(): number {
  const { scrollHeight } = document.documentElement
  const depth = Math.round((scrollY / Math.max(scrollHeight - innerHeight, 1)) * 100)
  deepest = Math.min(100, Math.max(deepest, depth))
  return deepest
}
