/*
 * Keeps the left pane's share between 30 and 70 percent, following the mouse on the window so that
 * a drag goes on when the pointer leaves the divider.
 */
import { useEventListener } from '@vueuse/core'
import { onBeforeUnmount, ref, type Ref } from 'vue'

const NARROWEST = 30
const WIDEST = 70

/** The width of the left pane in percent, changed by dragging or arrow keys. */
export function useDivider(panes: Readonly<Ref<HTMLElement | null>>) {
  const width = ref(45)
  const isDragged = ref(false)

  function drag(isUnderWay: boolean): void {
    isDragged.value = isUnderWay
    const { style } = document.documentElement
    style.cursor = isUnderWay ? 'col-resize' : ''
    style.userSelect = isUnderWay ? 'none' : ''
  }

  function moveTo(share: number): void {
    width.value = Math.min(Math.max(share, NARROWEST), WIDEST)
  }

  useEventListener(window, 'mousemove', ({ clientX }) => {
    const box = isDragged.value && panes.value?.getBoundingClientRect()
    // With panes from 100 to 1100, a pointer at 600 gives 50, and one at 1000 gives 90, which is
    // cut to 70.
    if (box) moveTo(((clientX - box.left) / box.width) * 100)
  })
  useEventListener(window, 'mouseup', () => isDragged.value && drag(false))
  // Leaving in mid-drag would otherwise keep the resize cursor and block text selection on the
  // page.
  onBeforeUnmount(() => isDragged.value && drag(false))

  return {
    width,
    isDragged,
    start: () => drag(true),
    moveBy: (share: number) => moveTo(width.value + share),
  }
}
