/*
 * Runs real navigations on a fake clock and reads the bar at exact moments. Guards that wait 100
 * or 2000 ms stand for pages that load quickly or slowly, and one of them rejects at the end.
 */
import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import { effectScope } from 'vue'
import { createMemoryHistory, createRouter } from 'vue-router'

import { useRouteProgress } from './routeProgress'

const wait = (milliseconds: number) => new Promise((resolve) => setTimeout(resolve, milliseconds))
const page = { render: () => null }

function start() {
  const router = createRouter({
    history: createMemoryHistory(),
    routes: [
      { path: '/fast', component: page, beforeEnter: () => wait(100).then(() => true) },
      { path: '/slow', component: page, beforeEnter: () => wait(2000).then(() => true) },
      {
        path: '/broken',
        component: page,
        beforeEnter: () => wait(2000).then(() => Promise.reject(new Error('gone'))),
      },
    ],
  })
  router.onError(() => undefined)
  // `useRouteProgress` registers its cleanup with the current scope, and there is no component
  // here to provide one.
  const scope = effectScope()
  const bar = scope.run(() => useRouteProgress(router))
  if (!bar) throw new Error('no scope')
  return { router, bar, scope }
}

beforeEach(() => void vi.useFakeTimers())
afterEach(() => void vi.useRealTimers())

test('a page that is there at once shows no bar', async () => {
  const { router, bar } = start()
  const navigation = router.push('/fast')
  await vi.advanceTimersByTimeAsync(100)
  await navigation
  // Goes well past the 150 ms delay, to show that the start was cancelled and not just late.
  await vi.advanceTimersByTimeAsync(1000)
  expect(bar.isVisible.value).toBe(false)
})

test.each(['/slow', '/broken'])('%s: the bar creeps, fills up and goes', async (path) => {
  const { router, bar } = start()
  // Not awaited yet, as the guard needs the clock to move. The catch lets the failing path be
  // awaited below.
  const navigation = router.push(path).catch(() => undefined)
  await vi.advanceTimersByTimeAsync(149)
  expect(bar.isVisible.value).toBe(false)
  await vi.advanceTimersByTimeAsync(1)
  expect(bar.progress.value).toBe(12)
  await vi.advanceTimersByTimeAsync(280)
  // One tick adds a quarter of the way to 90: 12 + 78 × 0.25 = 31.5. Five more ticks in the next
  // 1500 ms give about 76.
  expect(bar.progress.value).toBe(31.5)
  await vi.advanceTimersByTimeAsync(1500)
  expect(bar.progress.value).toBeLessThan(90)
  await vi.advanceTimersByTimeAsync(70)
  await navigation
  expect(bar.progress.value).toBe(100)
  await vi.advanceTimersByTimeAsync(220)
  expect([bar.isVisible.value, bar.progress.value]).toEqual([false, 0])
})
