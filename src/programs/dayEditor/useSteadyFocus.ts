import { onBeforeUpdate, onUpdated, type Ref } from 'vue'

/**
 * When the list is reordered, keeps the focused element focused and at its place on the screen, so that the
 * same arrow can be pressed again and typing isn't interrupted.
 */
export function useSteadyFocus(list: Readonly<Ref<HTMLElement | null>>): void {
  let focused: Element | null = null
  let place = new DOMRect()

  onBeforeUpdate(() => {
    const { activeElement } = document
    focused = activeElement && list.value?.contains(activeElement) ? activeElement : null
    if (focused) place = focused.getBoundingClientRect()
  })
  onUpdated(() => {
    if (!(focused instanceof HTMLElement) || !focused.isConnected) return
    const { x, y } = focused.getBoundingClientRect()
    focused.closest('main')?.scrollBy(0, y - place.y)
    list.value?.parentElement?.scrollBy(x - place.x, 0) // for lists that scroll sideways
    if (document.activeElement === document.body) focused.focus({ preventScroll: true })
  })
}
