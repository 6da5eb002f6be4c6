import { computed, ref, watch, watchEffect, type ComputedRef } from 'vue'

/**
 * A page of a list comes in steps, one with each frame, so that it holds nothing up. A step is best
 * a little more than most screens show. There is always room for one more: what somebody adds is there
 * before their next key.
 */
export function useGrowingList<Item extends { id: string }>(
  items: () => readonly Item[],
  step: number,
): ComputedRef<readonly Item[]> {
  const count = ref(step)

  watch(items, (current, previous) => {
    const isSamePage = current.some(({ id }) => previous.some((item) => item.id === id))
    if (!isSamePage) count.value = step
  })
  watchEffect(
    () => {
      if (count.value > items().length) return
      // After the frame, not in it: a frame that draws one step doesn't also make the next.
      requestAnimationFrame(() => setTimeout(() => (count.value += step)))
    },
    { flush: 'post' },
  )

  return computed(() => items().slice(0, count.value))
}
