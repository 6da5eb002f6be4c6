import { useResizeObserver } from '@vueuse/core'
import { onUnmounted, type Ref } from 'vue'

/** Tells the page how much room an element takes, as a variable that is there as long as it. */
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
  onUnmounted(() => style.removeProperty(name))
}
