/*
 * Turns the router's hooks into a bar that appears after a delay, creeps while the navigation
 * lasts and fills up at its end or failure. All phases share one timer, so each new phase cancels
 * the one before.
 */
import { onScopeDispose, ref } from 'vue'
import type { Router } from 'vue-router'

const START_DELAY = 150
const TICK = 280
const FIRST_VALUE = 12
const CEILING = 90
const HIDE_DELAY = 220

/** The progress bar of page changes: grows towards a maximum and isn't shown for quick ones. */
export function useRouteProgress(router: Router) {
  const progress = ref(0)
  const isVisible = ref(false)
  let timer: ReturnType<typeof setTimeout> | undefined

  function creep(): void {
    if (progress.value >= CEILING) return
    timer = setTimeout(() => {
      // From 12 the values are 31.5, 46.125 and so on. The minimum step of 1 makes the creeping
      // end, at less than 1 above the ceiling.
      progress.value += Math.max(1, (CEILING - progress.value) * 0.25)
      creep()
    }, TICK)
  }

  function start(): void {
    clearTimeout(timer)
    timer = setTimeout(() => {
      isVisible.value = true
      progress.value = FIRST_VALUE
      creep()
    }, START_DELAY)
  }

  function finish(): void {
    clearTimeout(timer)
    if (!isVisible.value) return
    progress.value = 100
    timer = setTimeout(() => {
      isVisible.value = false
      progress.value = 0
    }, HIDE_DELAY)
  }

  const removals = [router.beforeEach(start), router.afterEach(finish), router.onError(finish)]
  onScopeDispose(() => {
    clearTimeout(timer)
    for (const remove of removals) remove()
  })
  return { progress, isVisible }
}
