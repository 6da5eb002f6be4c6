import { useResizeObserver } from '@vueuse/core'
import { watch, type Ref, type WatchSource } from 'vue'

/** Scrolls a horizontal bar so that its current or pressed item is centred, unless it is fully visible. */
export function useCurrentInView(
  bar: Readonly<Ref<HTMLElement | null>>,
  current: WatchSource<unknown>,
): void {
  function showCurrent(): void {
    const mark = bar.value?.querySelector('[aria-current], [aria-pressed="true"]')
    const item = mark?.getBoundingClientRect()
    const box = bar.value?.getBoundingClientRect()
    if (!bar.value || !item || !box) return
    // Exclude the padding, over which the bar's end may fade out.
    const end = box.right - parseFloat(getComputedStyle(bar.value).paddingRight)
    if (item.left >= box.left && item.right <= end + 1) return
    bar.value.scrollLeft += item.left - box.left - (bar.value.clientWidth - item.width) / 2
  }

  // In the next frame, whose layout is needed anyway: measuring at once would cause an additional one.
  watch(current, () => requestAnimationFrame(showCurrent))
  useResizeObserver(bar, showCurrent)
}
