import { nextTick, onScopeDispose, type Ref } from 'vue'
import { useRouter, type RouteLocationNormalized } from 'vue-router'

/** The router's number of the current history entry. */
const readPosition = (): number => Number(history.state?.position ?? 0)

/** Whether only the page's tab changes; then the scroll position stays. */
const isTabChange = (to: RouteLocationNormalized, from: RouteLocationNormalized): boolean =>
  to.matched.length > 2 &&
  to.matched[1] === from.matched[1] &&
  JSON.stringify(to.params) === JSON.stringify(from.params)

const PATIENCE = 1000

/**
 * Browsers restore scroll positions only for the document. This does it for the page area: new pages start
 * at the top, the back button restores the position. The focus moves into the new page.
 */
export function usePageScroll(area: Readonly<Ref<HTMLElement | null>>): void {
  const router = useRouter()
  const offsets = new Map<number, number>()
  let position = readPosition()

  /** Tries again until the page is tall enough, since long lists are rendered in steps. */
  async function scrollBack(page: HTMLElement): Promise<void> {
    const [there, top] = [position, offsets.get(position) ?? 0]
    const end = performance.now() + PATIENCE
    let reached: number
    do {
      page.scrollTo({ top, behavior: 'instant' })
      reached = page.scrollTop
      await new Promise(requestAnimationFrame)
      // Stop if the user has scrolled or opened another page meanwhile.
      if (position !== there || page.scrollTop !== reached) return
    } while (reached < top - 1 && performance.now() < end)
  }

  const stops = [
    router.beforeEach(() => void offsets.set(position, area.value?.scrollTop ?? 0)),
    router.afterEach(async (to, from, failure) => {
      if (failure) return
      const isWayBack = readPosition() < position
      position = readPosition()
      if (to.path === from.path || (isTabChange(to, from) && !isWayBack)) return
      await nextTick()
      // At once, or `useKeptFocus` moves the focus to a control that is by chance where the pressed one was.
      if (!area.value?.contains(document.activeElement)) area.value?.focus({ preventScroll: true })
      await new Promise(requestAnimationFrame) // avoids an additional layout of the page
      if (isWayBack && area.value) void scrollBack(area.value)
      else area.value?.scrollTo({ top: 0, behavior: 'instant' })
    }),
  ]
  onScopeDispose(() => stops.forEach((stop) => stop()))
}
