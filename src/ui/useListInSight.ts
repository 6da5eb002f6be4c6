import { useIntersectionObserver } from '@vueuse/core'
import { ref, type Ref } from 'vue'

import { useGrowingList } from './useGrowingList'

/** As `useGrowingList`, for very long lists: they grow only while `end`, an element below them, is near. */
export function useListInSight<Item extends { id: string }>(
  items: () => readonly Item[],
  step: number,
  end: Readonly<Ref<HTMLElement | null>>,
) {
  const isEndNear = ref(true)
  useIntersectionObserver(
    end,
    (entries) => (isEndNear.value = entries.at(-1)?.isIntersecting ?? false),
    { root: () => end.value?.closest('main'), rootMargin: '100%' },
  )
  return useGrowingList(items, step, () => isEndNear.value)
}
