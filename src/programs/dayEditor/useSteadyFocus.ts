import { onBeforeUpdate, onUpdated, type Ref } from 'vue'

/**
 * What has the focus keeps it, and its place on the screen, when the list is put in another order: the
 * next press of the same arrow moves the same thing on, and what is being typed goes on.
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
    list.value?.parentElement?.scrollBy(x - place.x, 0) // a list may lie in a strip
    if (document.activeElement === document.body) focused.focus({ preventScroll: true })
  })
}
