/*
 * Measures how far a horizontally scrolling element can still move to either side. One function
 * takes the measurements when the element changes, is resized or is scrolled, and the returned
 * flags compare them with the tolerance.
 */
import { useEventListener, useResizeObserver } from '@vueuse/core'
import { computed, ref, watch, type Ref } from 'vue'

/** Tolerance in pixels for rounded scroll positions. */
const SCROLLED_FROM = 1

/** Whether a horizontally scrolling element has hidden content on its left and right. */
export function useHorizontalScrollState(element: Readonly<Ref<HTMLElement | null>>) {
  const scrolledPx = ref(0)
  const hiddenRightPx = ref(0)
  const hasScrolled = ref(false)

  function update(): void {
    if (!element.value) return
    const { scrollLeft, scrollWidth, clientWidth } = element.value
    scrolledPx.value = scrollLeft
    // Content of 900 px in a box of 300 px, scrolled by 200 px, leaves 400 px. Scrolling beyond
    // the end would give a negative rest, so it stops at 0.
    hiddenRightPx.value = Math.max(0, scrollWidth - clientWidth - scrollLeft)
    // Stays true after scrolling back to the start.
    if (scrollLeft > SCROLLED_FROM) hasScrolled.value = true
  }

  // Runs after the DOM update, so that the new layout is measured.
  watch(element, update, { flush: 'post' })
  useResizeObserver(element, update)
  useEventListener(element, 'scroll', update, { passive: true })

  return {
    canScrollLeft: computed(() => scrolledPx.value > SCROLLED_FROM),
    canScrollRight: computed(() => hiddenRightPx.value > SCROLLED_FROM),
    hasScrolled,
    hiddenRightPx,
  }
}
