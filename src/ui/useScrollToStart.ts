import { usePreferredReducedMotion } from '@vueuse/core'
import { nextTick, type Ref } from 'vue'

/** For long lists whose next page begins far above the button that turned to it. */
export function useScrollToStart(list: Readonly<Ref<HTMLElement | null>>) {
  const motion = usePreferredReducedMotion()
  return async (): Promise<void> => {
    await nextTick()
    const behavior = motion.value === 'reduce' ? 'instant' : 'smooth'
    list.value?.scrollIntoView({ behavior, block: 'start' })
  }
}
