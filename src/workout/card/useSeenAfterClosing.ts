import { nextTick, watch, type Ref } from 'vue'

/**
 * An open card is taller than the screen. Closed, it would end above it, and the exercise after it
 * would begin there: not every browser holds on to what people were looking at.
 */
export function useSeenAfterClosing(
  card: Readonly<Ref<HTMLElement | null>>,
  isOpen: Readonly<Ref<boolean>>,
): void {
  watch(isOpen, async (isOpen) => {
    if (isOpen || !card.value) return
    const { top, bottom } = card.value.getBoundingClientRect()
    const isSeen = bottom > 0 && top < window.innerHeight
    await nextTick()
    if (isSeen) card.value?.scrollIntoView({ block: 'nearest' })
  })
}
