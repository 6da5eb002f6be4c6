import { onBeforeUpdate, onUpdated, type Ref } from 'vue'

const topOf = (element: Element): number => element.getBoundingClientRect().top

/**
 * What has the focus keeps it, and its place on the screen, when the list is put in another order: the
 * next press of the same arrow moves the same block on, and what is being typed goes on. A list beside
 * the content leaves the page where it is.
 */
export function useSteadyFocus(
  list: Readonly<Ref<HTMLElement | null>>,
  { isBeside = false } = {},
): void {
  let focused: Element | null = null
  let top = 0

  onBeforeUpdate(() => {
    const { activeElement } = document
    focused = activeElement && list.value?.contains(activeElement) ? activeElement : null
    if (focused) top = topOf(focused)
  })
  onUpdated(() => {
    if (!(focused instanceof HTMLElement) || !focused.isConnected) return
    if (!isBeside) focused.closest('main')?.scrollBy(0, topOf(focused) - top)
    if (document.activeElement === document.body) focused.focus({ preventScroll: true })
  })
}
