import { useMutationObserver, useThrottleFn } from '@vueuse/core'
import { computed, ref, watch, type Ref } from 'vue'

import { useBreakpoints } from '@/ui/breakpoints'

const TOASTER = '[data-sonner-toaster]'
const WAY_OUT = /^(Назад|Закрыть)/
const GAP = 8
/** Of a message with one line, before it is there. */
const LOWEST = 56

/** From the top of the screen down. */
function listWaysOut(): DOMRect[] {
  return [...document.querySelectorAll<HTMLElement>('a[href], button')]
    .filter((control) => WAY_OUT.test(control.ariaLabel ?? control.textContent.trim()))
    .filter((control) => !control.closest(TOASTER))
    .map((control) => control.getBoundingClientRect())
    .filter(({ height, bottom }) => height > 0 && bottom > 0)
    .toSorted((one, other) => one.top - other.top)
}

/**
 * Where messages on phones begin, in pixels from the top, so that they cover no way out of a page or a
 * dialog: not of one that opens while they are there, either.
 */
export function useFreeTop(hasToasts: () => boolean, start: () => number): Readonly<Ref<number>> {
  const { isMobile } = useBreakpoints()
  const top = ref(start())

  function findFreeTop(): void {
    const toasts = [...document.querySelectorAll<HTMLElement>(`${TOASTER} > li`)]
    const isList = toasts.some(({ dataset }) => dataset.expanded === 'true')
    const heights = toasts.map(({ offsetHeight }) => offsetHeight + GAP)
    const height = isList
      ? heights.reduce((sum, next) => sum + next, 0)
      : Math.max(LOWEST, ...heights)
    top.value = listWaysOut().reduce(
      (free, wayOut) =>
        wayOut.top < free + height && wayOut.bottom > free ? wayOut.bottom + GAP : free,
      start(),
    )
  }

  const page = computed(() => (isMobile.value && hasToasts() ? document.body : null))
  watch([page, start], () => page.value && findFreeTop(), { flush: 'post' })
  useMutationObserver(page, useThrottleFn(findFreeTop, 100, true), {
    childList: true,
    subtree: true,
  })
  return top
}
