import { useMutationObserver, useThrottleFn } from '@vueuse/core'
import { computed, ref, watch, type Ref } from 'vue'

import { useBreakpoints } from '@/ui/breakpoints'

const TOASTER = '[data-sonner-toaster]'
const WAY_OUT = /^(Назад|Закрыть)/
const GAP = 8
/** The height of a one-line toast in pixels, used until the toast is rendered. */
const LOWEST = 56

/** The visible back and close buttons, sorted from top to bottom. */
function listWaysOut(): DOMRect[] {
  return [...document.querySelectorAll<HTMLElement>('a[href], button')]
    .filter((control) => WAY_OUT.test(control.ariaLabel ?? control.textContent.trim()))
    .filter((control) => !control.closest(TOASTER))
    .map((control) => control.getBoundingClientRect())
    .filter(({ height, bottom }) => height > 0 && bottom > 0)
    .toSorted((one, other) => one.top - other.top)
}

/**
 * The top position in pixels at which toasts on phones cover no back or close button. It changes when such
 * a button appears below a visible toast.
 */
export function useFreeTop(hasToasts: () => boolean, start: () => number): Readonly<Ref<number>> {
  const { isMobile } = useBreakpoints()
  const top = ref(start())

  function findFreeTop(): void {
    const toasts = [...document.querySelectorAll<HTMLElement>(`${TOASTER} > li`)]
    const isList = toasts.some(({ dataset }) => dataset.expanded === 'true')
    const heights = toasts.map(({ offsetHeight }) => offsetHeight)
    const height = isList
      ? heights.reduce((sum, next) => sum + GAP + next, 0)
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
