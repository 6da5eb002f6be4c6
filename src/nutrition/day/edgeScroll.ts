import type { Point } from './longPress'

/** The page scrolls when the pointer is nearer to an edge of the visible area than this. */
const AUTO_SCROLL_EDGE_PX = 72
const AUTO_SCROLL_MAX_STEP_PX = 14
/** This near to an edge, the page scrolls even if the pointer is over a drop target. */
const BEYOND_EDGE_PX = 16
const PROBE_STEP_PX = 8
/** The greatest height of a fixed bar at the top or bottom. */
const PROBE_DEPTH_PX = 160

interface Band {
  top: number
  bottom: number
}

export function findScrollContainer(element: Element): Element {
  for (let parent = element.parentElement; parent; parent = parent.parentElement) {
    const isScrollable = /^(?:auto|scroll)$/.test(getComputedStyle(parent).overflowY)
    if (isScrollable && parent.scrollHeight > parent.clientHeight) return parent
  }
  return document.scrollingElement ?? document.documentElement
}

/** The part of the container that no fixed bar covers, measured at this x. */
export function measureVisibleBand(container: Element, x: number): Band {
  if (container === document.scrollingElement) return { top: 0, bottom: window.innerHeight }
  const box = container.getBoundingClientRect()
  const top = Math.max(0, box.top)
  const bottom = Math.min(window.innerHeight, box.bottom)
  const probes = Array.from({ length: PROBE_DEPTH_PX / PROBE_STEP_PX }, (_, n) => n * PROBE_STEP_PX)
  const isSeen = (y: number) => container.contains(document.elementFromPoint(x, y))
  const covered = (toY: (depth: number) => number) =>
    probes.find((depth) => isSeen(toY(depth + 1))) ?? 0
  return {
    top: top + covered((depth) => top + depth),
    bottom: bottom - covered((depth) => bottom - depth),
  }
}

/** Pixels to scroll per frame; faster near the edge, negative upwards. */
export function findScrollStep(y: number, { top, bottom }: Band): number {
  const toStep = (depth: number) =>
    Math.ceil(Math.min(1, depth / AUTO_SCROLL_EDGE_PX) * AUTO_SCROLL_MAX_STEP_PX)
  if (y < top + AUTO_SCROLL_EDGE_PX) return -toStep(top + AUTO_SCROLL_EDGE_PX - y)
  if (y > bottom - AUTO_SCROLL_EDGE_PX) return toStep(y - bottom + AUTO_SCROLL_EDGE_PX)
  return 0
}

/** A fully visible target prevents scrolling, unless the pointer is right at the edge. */
export function isAimedAt(target: Element, y: number, { top, bottom }: Band): boolean {
  const box = target.getBoundingClientRect()
  const isWhole = box.top >= top && box.bottom <= bottom
  return isWhole && y > top + BEYOND_EDGE_PX && y < bottom - BEYOND_EDGE_PX
}

/** Scrolls the container while the pointer is near its edge. Returns the function that stops this. */
export function scrollAtEdges(
  element: Element,
  getPoint: () => Point,
  findTarget: (point: Point) => Element | null,
  onScrolled: () => void,
): () => void {
  const container = findScrollContainer(element)
  const band = measureVisibleBand(container, getPoint().x)
  let frame = requestAnimationFrame(function scroll() {
    const point = getPoint()
    const step = findScrollStep(point.y, band)
    const target = step === 0 ? null : findTarget(point)
    if (step !== 0 && !(target && isAimedAt(target, point.y, band))) {
      const before = container.scrollTop
      container.scrollTop += step
      if (container.scrollTop !== before) onScrolled()
    }
    frame = requestAnimationFrame(scroll)
  })
  return () => cancelAnimationFrame(frame)
}
