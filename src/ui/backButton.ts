import { nextTick, onScopeDispose, watch, type Ref } from 'vue'
import { createWebHistory, type Router, type RouterHistory } from 'vue-router'

/** What dialogs, menus and popovers tell of themselves. */
interface Overlay {
  open: Readonly<Ref<boolean>>
  onOpenChange: (isOpen: boolean) => void
}

/** What lies over the page, the uppermost last. */
const overlays: Overlay[] = []

/** Without one, as on the page that shows the kit, the back button is the browser's alone. */
let pages: RouterHistory | undefined
/** On the way back a page may still be asked whether it may go: it shows, and the tab is elsewhere. */
let isThere = (): boolean => true

/**
 * Before the page that a tab begins with there is none of ours: the browser would leave the
 * application at once. So while something lies over such a page, a second entry for it stands on top.
 */
let hasExtraEntry = false
let isLeaving = false
let settled = Promise.resolve()
let arrive: (() => void) | undefined

/** Moves through the tab's history without the router hearing of it. */
function travel(distance: number): Promise<void> {
  return new Promise((resolve) => {
    arrive = resolve
    history.go(distance)
  })
}

const getPosition = (): number => Number(pages?.state.position) + Number(hasExtraEntry)

async function settle(): Promise<void> {
  await nextTick() // one overlay may give way to another
  const needsExtraEntry =
    overlays.length > 0 && !isLeaving && pages?.state.back === null && isThere()
  if (hasExtraEntry === needsExtraEntry) return
  hasExtraEntry = needsExtraEntry
  if (!needsExtraEntry) return travel(-1)
  history.pushState({ ...history.state, position: getPosition(), isExtraEntry: true }, '')
}

function follow(): Promise<void> {
  settled = settled.then(settle)
  return settled
}

/** The browser's back button closes the overlay before it leaves the page. */
export function closeOnBack(overlay: Overlay): void {
  function update(isOpen: boolean): void {
    const place = overlays.indexOf(overlay)
    if (place !== -1) overlays.splice(place, 1)
    if (isOpen) overlays.push(overlay)
    void follow()
  }
  watch(overlay.open, update, { immediate: true })
  onScopeDispose(() => update(false))
}

async function handleTravel(event: PopStateEvent): Promise<void> {
  const there: unknown = event.state?.position
  const distance = typeof there === 'number' ? getPosition() - there : 0
  if (arrive) {
    event.stopImmediatePropagation()
    arrive()
    arrive = undefined
  } else if (overlays.length > 0 && distance !== 0) {
    event.stopImmediatePropagation()
    await travel(distance)
    overlays.at(-1)?.onOpenChange(false)
  } else if (event.state?.isExtraEntry) {
    event.stopImmediatePropagation()
    void travel(-1) // forward again, onto what was closed long ago
  }
}

export function createPageHistory(): RouterHistory {
  const { isExtraEntry, ...page } = history.state ?? {}
  if (isExtraEntry) {
    // A reload has closed what lay over the page, and the router must not build upon the entry.
    history.replaceState({ ...page, position: page.position - 1 }, '')
    hasExtraEntry = true
  }
  // Events of the window reach those who listened first.
  window.addEventListener('popstate', handleTravel)
  pages = createWebHistory()
  void follow()
  return pages
}

/** Pages follow upon pages, whatever was open between them. */
export function closeOverlaysBeforePages(router: Router): void {
  isThere = () => pages?.location === router.currentRoute.value.fullPath
  router.beforeResolve(async () => {
    isLeaving = true
    await follow()
  })
  router.afterEach(() => {
    isLeaving = false
    void follow()
  })
}
