import { refAutoReset, useEventListener } from '@vueuse/core'
import { readonly, type Ref } from 'vue'

/** A field may keep the focus while its user goes on with another device. */
const PAUSE = 10_000

/** Whether somebody is typing in the element. It ends when the focus leaves the element, or after a pause. */
export function useTyping(element: Readonly<Ref<HTMLElement | null>>): Readonly<Ref<boolean>> {
  const isTyping = refAutoReset(false, PAUSE)
  useEventListener(element, ['pointerdown', 'keyup', 'input'], () => (isTyping.value = true))
  useEventListener(element, 'focusout', ({ relatedTarget }) => {
    const isInside = relatedTarget instanceof Node && element.value?.contains(relatedTarget)
    if (!isInside) isTyping.value = false
  })
  return readonly(isTyping)
}
