import { usePreferredReducedMotion } from '@vueuse/core'
import { nextTick, type Ref } from 'vue'

/** Returns a function that scrolls to the start of the list, for pagers below long lists. */
export function useScrollToStart(list: Readonly<Ref<HTMLElement | null>>) {
  const motion = usePreferredReducedMotion()
  return async (): Promise<void> => {
    await nextTick()
    const behavior = motion.value === 'reduce' ? 'instant' : 'smooth'
    list.value?.scrollIntoView({ behavior, block: 'start' })
  }
}
