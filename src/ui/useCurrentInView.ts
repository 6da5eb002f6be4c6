import { useResizeObserver } from '@vueuse/core'
import { watch, type Ref, type WatchSource } from 'vue'

/**
 * For a bar that scrolls sideways: brings what it marks as current or pressed into the middle, unless
 * all of it can be seen.
 */
export function useCurrentInView(
  bar: Readonly<Ref<HTMLElement | null>>,
  current: WatchSource<unknown>,
): void {
  function showCurrent(): void {
    const mark = bar.value?.querySelector('[aria-current], [aria-pressed="true"]')
    const item = mark?.getBoundingClientRect()
    const box = bar.value?.getBoundingClientRect()
    if (!bar.value || !item || !box) return
    // A bar may fade where it ends, over its padding.
    const end = box.right - parseFloat(getComputedStyle(bar.value).paddingRight)
    if (item.left >= box.left && item.right <= end + 1) return
    bar.value.scrollLeft += item.left - box.left - (bar.value.clientWidth - item.width) / 2
  }

  watch(current, showCurrent, { flush: 'post' })
  useResizeObserver(bar, showCurrent)
}
