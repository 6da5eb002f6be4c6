import { onMounted, onUnmounted, shallowRef, type ShallowRef } from 'vue'

import { clamp01 } from '../ramp'

/**
 * The scroll progress through a section that is higher than the window, from 0 to 1. Begins with 1, so that
 * the prerendered page shows finished pictures.
 */
export function usePinProgress(
  section: Readonly<ShallowRef<{ $el: HTMLElement } | null>>,
): Readonly<ShallowRef<number>> {
  const progress = shallowRef(1)
  let frame = 0

  function measure(): void {
    frame = 0
    if (!section.value) return
    const { top, height } = section.value.$el.getBoundingClientRect()
    const distance = height - innerHeight
    progress.value = distance > 0 ? clamp01(-top / distance) : 0
  }

  function measureSoon(): void {
    frame ||= requestAnimationFrame(measure)
  }

  onMounted(() => {
    addEventListener('scroll', measureSoon, { passive: true })
    measureSoon()
  })
  onUnmounted(() => {
    removeEventListener('scroll', measureSoon)
    cancelAnimationFrame(frame)
  })

  return progress
}
