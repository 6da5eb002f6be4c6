import { onBeforeUpdate, onUpdated } from 'vue'

/** An element that changes its place in the page loses the focus, in the middle of a word too. */
export function useFocusThroughMoves(): void {
  let focused: Element | null = null

  onBeforeUpdate(() => {
    focused = document.activeElement
  })
  onUpdated(() => {
    const isLost = document.activeElement === document.body
    if (isLost && focused instanceof HTMLElement) focused.focus({ preventScroll: true })
  })
}
