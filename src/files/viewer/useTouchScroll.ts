import { useEventListener } from '@vueuse/core'
import { onScopeDispose, type Ref } from 'vue'

/** The factor by which momentum scrolling slows down each millisecond. */
const SLOWING = 0.997
/** Pixels per millisecond at which momentum scrolling ends. */
const SLOWEST = 0.03
/** Milliseconds without movement before the finger is lifted that prevent momentum scrolling. */
const REST = 60

const isOnCells = ({ target }: Event): boolean =>
  target instanceof Element && target.closest('.slick-viewport') !== null

/**
 * The grid library treats a finger like a mouse, and would select cells instead of scrolling. The browser
 * scrolls vertically; horizontally this moves the library's own scrollbar.
 */
export function useTouchScroll(container: Readonly<Ref<HTMLElement | null>>): void {
  let last: { x: number; at: number } | undefined
  let speed = 0
  let frame = 0

  const scrollBy = (left: number): void =>
    container.value
      ?.querySelector('.slick-docking-horizontal-scroller')
      ?.scrollBy({ left, behavior: 'instant' })

  function glide(since: number): void {
    frame = requestAnimationFrame((now) => {
      const passed = Math.max(now - since, 0)
      scrollBy(speed * passed)
      speed *= SLOWING ** passed
      if (Math.abs(speed) > SLOWEST) glide(now)
    })
  }
  onScopeDispose(() => cancelAnimationFrame(frame))

  const leaveToBrowser = (event: Event): void => {
    if (isOnCells(event)) event.stopPropagation()
  }
  useEventListener(container, 'touchstart', leaveToBrowser, { capture: true, passive: true })

  useEventListener(container, 'pointerdown', (event) => {
    cancelAnimationFrame(frame)
    speed = 0
    const isFinger = event.pointerType === 'touch' && event.isPrimary
    last = isFinger && isOnCells(event) ? { x: event.clientX, at: event.timeStamp } : undefined
  })
  useEventListener(container, 'pointermove', ({ isPrimary, clientX, timeStamp }) => {
    if (!last || !isPrimary) return
    const distance = last.x - clientX
    scrollBy(distance)
    speed = distance / Math.max(timeStamp - last.at, 1)
    last = { x: clientX, at: timeStamp }
  })
  useEventListener(container, 'pointerup', ({ timeStamp }) => {
    if (last && timeStamp - last.at < REST) glide(timeStamp)
    last = undefined
  })
  // The browser has begun to scroll vertically.
  useEventListener(container, 'pointercancel', () => (last = undefined))
}
