import { usePreferredReducedMotion } from '@vueuse/core'
import { nextTick, type Ref } from 'vue'

/** Scrolls to the start of a long list after turning to another page at its end. */
export function useScrollToStart(list: Readonly<Ref<HTMLElement | null>>) {
  const motion = usePreferredReducedMotion()
  return async (): Promise<void> => {
    await nextTick()
    const behavior = motion.value === 'reduce' ? 'instant' : 'smooth'
    list.value?.scrollIntoView({ behavior, block: 'start' })
  }
}
