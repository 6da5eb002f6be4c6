import { useResizeObserver } from '@vueuse/core'
import { onUnmounted, watch, type Ref } from 'vue'

/** Publishes an element's height as a CSS variable on the root while the element exists. */
export function publishHeight(
  element: Readonly<Ref<HTMLElement | null>>,
  name: `--${string}-height`,
): void {
  const { style } = document.documentElement

  useResizeObserver(
    element,
    () => {
      if (element.value) style.setProperty(name, `${element.value.offsetHeight}px`)
    },
    { box: 'border-box' },
  )
  const withdraw = () => style.removeProperty(name)
  watch(element, (element) => !element && withdraw(), { flush: 'post' })
  onUnmounted(withdraw)
}
