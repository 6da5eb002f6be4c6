import { useEventListener } from '@vueuse/core'
import { watch, type Ref } from 'vue'

/**
 * Inserts a floating bar, which is the last element of the document, into the Tab order after the control
 * that changed it last.
 */
export function useTabDetour(bar: Readonly<Ref<HTMLElement | null>>, state: () => unknown): void {
  let control: Element | null = null
  watch(state, () => (control = document.activeElement))

  useEventListener(document, 'keydown', (event) => {
    if (event.key !== 'Tab' || !(control instanceof HTMLElement) || !control.isConnected) return
    const buttons = bar.value?.querySelectorAll<HTMLElement>('button:not(:disabled)') ?? []
    const [first, last] = [buttons[0], buttons[buttons.length - 1]]
    const next = event.shiftKey
      ? event.target === first && control
      : event.target === control && first
    if (next) {
      event.preventDefault()
      next.focus()
    } else if (event.target === last && !event.shiftKey) {
      control.focus() // the browser then moves on to the element after the control
    }
  })
}
