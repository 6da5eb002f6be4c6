import { computed, ref, watch, watchEffect, type ComputedRef } from 'vue'

/** More than most screens show. */
const STEP = 15

/** A page of a list comes in steps, one with each frame, so that it holds nothing up. */
export function useGrowingList<Item extends { id: string }>(
  items: () => readonly Item[],
): ComputedRef<readonly Item[]> {
  const count = ref(STEP)

  watch(items, (current, previous) => {
    const isSamePage = current.some(({ id }) => previous.some((item) => item.id === id))
    if (!isSamePage) count.value = STEP
  })
  watchEffect(
    () => {
      if (count.value < items().length) requestAnimationFrame(() => (count.value += STEP))
    },
    { flush: 'post' },
  )

  return computed(() => items().slice(0, count.value))
}
