let earlier = 0
let shownAt = document.hidden ? null : performance.now()

/** Milliseconds for which the page was visible. */
export const currentActiveTimeMs = (): number =>
  Math.round(earlier + (shownAt === null ? 0 : performance.now() - shownAt))

export function followVisibility(): void {
  earlier = currentActiveTimeMs()
  shownAt = document.hidden ? null : performance.now()
}
