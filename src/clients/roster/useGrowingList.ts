import { computed, ref, watch, watchEffect, type ComputedRef } from 'vue'

const AT_ONCE = 25
const STEP = 15

/** A long page comes in steps, one with each frame, so that it holds nothing up. */
export function useGrowingList<Item extends { id: string }>(
  items: () => readonly Item[],
): ComputedRef<readonly Item[]> {
  const count = ref(AT_ONCE)

  watch(items, (current, previous) => {
    const isSamePage = current.some(({ id }) => previous.some((item) => item.id === id))
    if (!isSamePage) count.value = AT_ONCE
  })
  watchEffect(
    () => {
      if (count.value < items().length) requestAnimationFrame(() => (count.value += STEP))
    },
    { flush: 'post' },
  )

  return computed(() => items().slice(0, count.value))
}
