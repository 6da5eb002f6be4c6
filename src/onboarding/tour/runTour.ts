import { useRafFn } from '@vueuse/core'
import { driver, type DriveStep } from 'driver.js'
import { effectScope, nextTick, ref } from 'vue'
import type { RouteLocationNormalizedLoaded, Router } from 'vue-router'

import './tour.css'
import { withTimeout } from '@/core/timeout'
import { closeOnBack } from '@/ui/backButton'
import { useBreakpoints } from '@/ui/breakpoints'
import { BUTTON_VARIANTS } from '@/ui/button'

import { attachTourMascot } from './mascot'
import { buildDesktopTourSteps, buildMobileTourSteps, type TourStep } from './steps'

/** Milliseconds to wait for a page's element; the page can't be used meanwhile. */
const PATIENCE = 10_000

const isOn = ({ path, query }: RouteLocationNormalizedLoaded, step: TourStep): boolean =>
  path === step.page &&
  Object.entries(step.query ?? {}).every(([name, value]) => query[name] === value)

/** Elements around the pages, such as the sidebar: there at once or, after a resize, not at all. */
const FRAME = /^(sidebar|topbar|mobile)-/

const toDriveStep = ({ element, popover }: TourStep): DriveStep => ({
  ...(element && {
    element: `[data-tour="${element}"]`,
    waitForElement: FRAME.test(element) ? 0 : PATIENCE,
  }),
  popover,
})

/** Waits until a new page has taken the focus, which it would otherwise take from the popover. */
async function letPageTakeFocus(): Promise<void> {
  await nextTick()
  await new Promise(requestAnimationFrame)
}

/** Removes the ARIA attributes with which the library marks the highlighted element as a popup's button. */
function forgetPopup(element?: Element): void {
  if (element?.getAttribute('aria-controls') !== 'driver-popover-content') return
  for (const name of ['aria-controls', 'aria-expanded', 'aria-haspopup']) {
    element.removeAttribute(name)
  }
}

export interface Tour {
  router: Router
  hasChecklist: boolean
  /** Aborted at the end of the trainer's session, to end the tour. */
  signal: AbortSignal
}

/** Runs the tour; rejects if a page can't be left or the session ends. */
export async function runTour({ router, hasChecklist, signal }: Tour): Promise<void> {
  const isMobile = useBreakpoints().isMobile.value
  const steps = (isMobile ? buildMobileTourSteps : buildDesktopTourSteps)(hasChecklist)
  const scope = effectScope(true)
  let current = 0
  let isMoving = false
  let end = (_error?: unknown): void => undefined

  async function show(index: number): Promise<void> {
    const step = steps[index]
    if (!step || isMoving) return
    if (!isOn(router.currentRoute.value, step)) {
      isMoving = true
      overlay.updatePopover({ disableButtons: ['next', 'previous'] })
      try {
        // `replace`, so that the tour's pages don't fill the history.
        const move = router.replace({ path: step.page, query: step.query })
        await withTimeout(move, PATIENCE, `${step.page} did not come`)
        await letPageTakeFocus()
      } finally {
        isMoving = false
      }
      if (signal.aborted) return
      if (!isOn(router.currentRoute.value, step)) throw new Error(`${step.page} was not opened`)
    }
    current = index
    overlay.moveTo(index)
  }
  const goTo = (index: number): void => void show(index).catch(end)

  const overlay = driver({
    steps: steps.map(toDriveStep),
    showProgress: true,
    progressText: '{{current}} / {{total}}',
    nextBtnText: 'Далее',
    prevBtnText: 'Назад',
    doneBtnText: 'Готово',
    overlayColor: 'var(--overlay)',
    overlayOpacity: 1,
    stagePadding: 8,
    stageRadius: 5,
    popoverClass: 'frame bg-card text-ink shadow-hard-lg',
    animate: !matchMedia('(prefers-reduced-motion: reduce)').matches,
    duration: 200,
    allowClose: false,
    disableActiveInteraction: true,
    onPopoverRender({ wrapper, nextButton, previousButton }) {
      nextButton.className += ` ${BUTTON_VARIANTS({ variant: 'nb-cta' })}`
      previousButton.className += ` text-ink ${BUTTON_VARIANTS({ variant: 'outline' })}`
      attachTourMascot(wrapper, current)
    },
    onHighlighted: forgetPopup,
    onNextClick: () => (current + 1 < steps.length ? goTo(current + 1) : end()),
    onPrevClick: () => goTo(current - 1),
    onDestroyed: () => end(),
  })

  /** The element's last position, to move the highlight when the page's layout changes. */
  let place = ''
  function follow(): void {
    const element = overlay.getActiveElement()
    const box = element?.getBoundingClientRect()
    const now = JSON.stringify(box)
    if (now === place) return
    place = now
    // Lists that load later push the element down.
    const isOutOfSight = box !== undefined && (box.bottom < 0 || box.top > 0.9 * innerHeight)
    if (isOutOfSight) element?.scrollIntoView({ block: 'center' })
    overlay.refresh()
  }

  try {
    await letPageTakeFocus()
    signal.throwIfAborted()
    await new Promise<void>((resolve, reject) => {
      end = (error) => (error === undefined ? resolve() : reject(error))
      signal.addEventListener('abort', () => reject(signal.reason))
      scope.run(() => {
        useRafFn(follow)
        closeOnBack({ open: ref(true), onOpenChange: () => goTo(current - 1) })
      })
      overlay.drive()
    })
  } finally {
    scope.stop()
    overlay.destroy()
    // Scroll the sidebar back to its top: the last steps have scrolled it down.
    document.querySelector('[data-tour="sidebar-nav"]')?.scrollTo(0, 0)
  }
}
