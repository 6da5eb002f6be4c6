import { computed, ref, watch, watchEffect, type ComputedRef } from 'vue'

/**
 * Renders a long list in steps, one per frame, to keep the page responsive. Choose a step slightly larger
 * than a screen. An item added to a complete list is rendered at once.
 */
export function useGrowingList<Item extends { id: string }>(
  items: () => readonly Item[],
  step: number,
  /** Whether the list may grow now. Very long lists grow only while their end is in sight. */
  isWanted: () => boolean = () => true,
): ComputedRef<readonly Item[]> {
  const count = ref(step)

  watch(items, (current, previous) => {
    const isSamePage = current.some(({ id }) => previous.some((item) => item.id === id))
    if (!isSamePage) count.value = step
  })
  watchEffect(
    () => {
      if (count.value > items().length || !isWanted()) return
      // setTimeout runs after the paint, so that a frame doesn't render two steps.
      requestAnimationFrame(() => setTimeout(() => (count.value += step)))
    },
    { flush: 'post' },
  )

  return computed(() => items().slice(0, count.value))
}
