import { nextTick, onScopeDispose, watch, type Ref } from 'vue'
import { createWebHistory, type Router, type RouterHistory } from 'vue-router'

/** An open dialog, menu or popover. */
interface Overlay {
  open: Readonly<Ref<boolean>>
  onOpenChange: (isOpen: boolean) => void
}

/** Open overlays, the topmost last. */
const overlays: Overlay[] = []

/** Undefined without a router (the UI kit's page): the back button then isn't handled. */
let pages: RouterHistory | undefined
/** False while a leave question is open: the URL has changed already, but the old page is still shown. */
let isThere = (): boolean => true

/**
 * On the first page of a tab the back button would leave the application without an event. So while an
 * overlay is open there, an extra history entry is added for the page.
 */
let hasExtraEntry = false
let isLeaving = false
let settled = Promise.resolve()
let arrive: (() => void) | undefined

/** Moves through the tab's history; `handleTravel` hides the event from the router. */
function travel(distance: number): Promise<void> {
  return new Promise((resolve) => {
    arrive = resolve
    history.go(distance)
  })
}

const getPosition = (): number => Number(pages?.state.position) + Number(hasExtraEntry)

async function settle(): Promise<void> {
  await nextTick() // one overlay may close while another opens
  const needsExtraEntry =
    overlays.length > 0 && !isLeaving && pages?.state.back === null && isThere()
  if (hasExtraEntry === needsExtraEntry) return
  hasExtraEntry = needsExtraEntry
  if (!needsExtraEntry) return travel(-1)
  // `Date` would be ahead of the later page's `timeOrigin` by the time for which the device has slept.
  const addedAt = performance.timeOrigin + performance.now()
  const extra = { position: getPosition(), isExtraEntry: true, addedAt }
  history.pushState({ ...history.state, ...extra }, '')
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
    void travel(-1) // the forward button reached an extra entry whose overlay is closed
  }
}

export function createPageHistory(): RouterHistory {
  const { isExtraEntry, addedAt, ...page } = history.state ?? {}
  if (isExtraEntry) {
    // A reload has closed the overlay; restore the state that the router expects.
    history.replaceState({ ...page, position: page.position - 1 }, '')
    // An entry that was added while the reload was already running only left its state: browsers reload the
    // page's own entry.
    hasExtraEntry = addedAt < performance.timeOrigin
  }
  // Must be added before the router's listener, to be called first.
  window.addEventListener('popstate', handleTravel)
  pages = createWebHistory()
  void follow()
  return pages
}

/** Removes the extra entry before each navigation, so that the history contains only pages. */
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
