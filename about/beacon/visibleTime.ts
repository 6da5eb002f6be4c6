let earlier = 0
let shownAt = document.hidden ? null : performance.now()

/** In milliseconds, since the page was opened. */
export const currentActiveTimeMs = (): number =>
  Math.round(earlier + (shownAt === null ? 0 : performance.now() - shownAt))

export function followVisibility(): void {
  earlier = currentActiveTimeMs()
  shownAt = document.hidden ? null : performance.now()
}
