import { nextTick, watch, type Ref } from 'vue'

/**
 * Scrolls a card into view when it collapses. It may have been taller than the screen, and browsers
 * without scroll anchoring (Safari) would then show a later part of the page.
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
