import { useResizeObserver } from '@vueuse/core'
import { onMounted, onUnmounted, readonly, ref, type Ref } from 'vue'

const height = ref(0)
/** The bar mounted last: during the switch between two areas, both bars exist. */
let owner: symbol | null = null

/** The height of the bottom bar in pixels, for elements that float above it; 0 without a bar. */
export const useBottomNavHeight = () => readonly(height)

export function trackBottomNavHeight(element: Readonly<Ref<HTMLElement | null>>): void {
  const self = Symbol('bottom bar')

  function measure(): void {
    if (owner === self && element.value) height.value = element.value.getBoundingClientRect().height
  }

  // The observer also reports the initial size, without forcing a layout.
  useResizeObserver(element, measure, { box: 'border-box' })
  onMounted(() => {
    owner = self
  })
  onUnmounted(() => {
    if (owner !== self) return
    owner = null
    height.value = 0
  })
}
