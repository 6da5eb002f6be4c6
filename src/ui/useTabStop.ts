import { useEventListener, useMutationObserver } from '@vueuse/core'
import { watch, type Ref } from 'vue'

/**
 * Makes all buttons of an area a single Tab stop (roving tabindex): the focused one, else the current one,
 * else the first. Arrow keys move between them.
 */
export function useTabStop(area: Readonly<Ref<HTMLElement | null>>): void {
  function settle(): void {
    const buttons = [...(area.value?.querySelectorAll('button') ?? [])]
    const stop =
      buttons.find((button) => button === document.activeElement) ??
      buttons.find((button) => button.matches('[aria-current="true"]')) ??
      buttons.find((button) => !button.disabled)
    for (const button of buttons) button.tabIndex = button === stop ? 0 : -1
  }

  watch(area, settle, { flush: 'post' })
  useEventListener(area, ['focusin', 'focusout'], settle)
  useMutationObserver(area, settle, {
    subtree: true,
    childList: true,
    attributeFilter: ['disabled', 'aria-current'],
  })
}
