let deepest = 0

/** Percentage of the scrollable height. */
export const readDeepestScroll = (): number => deepest

export function measureScroll(): number {
  const { scrollHeight } = document.documentElement
  const depth = Math.round((scrollY / Math.max(scrollHeight - innerHeight, 1)) * 100)
  deepest = Math.min(100, Math.max(deepest, depth))
  return deepest
}
