import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import { render } from 'vitest-browser-vue'
import { createMemoryHistory, createRouter } from 'vue-router'

import { clearReachable, markServerHealthy } from '@/core/connectivity'

import { loadRouteComponent, type PageLoader } from './lazyRoute'

const page = { default: { template: '<p>Программы</p>', render: () => 'Программы' } }
/**
 * One shared object, so that toBe can prove that the original error comes through unwrapped.
 */
const missing = new TypeError('Failed to fetch dynamically imported module: /programs.js')
const load = vi.fn<PageLoader>()

beforeEach(() => {
  load.mockReset()
  markServerHealthy()
})
afterEach(() => void vi.useRealTimers())

function goOffline(): void {
  vi.spyOn(navigator, 'onLine', 'get').mockReturnValue(false)
  clearReachable()
}

test('a flaky network gets three attempts with growing pauses', async () => {
  vi.useFakeTimers()
  load.mockRejectedValue(missing)
  const loading = loadRouteComponent(load)()
  // The handler is attached before time moves on; otherwise the rejection would count as
  // unhandled.
  const outcome = expect(loading).rejects.toBe(missing)
  // Attempts start at 0, 500 and 500 + 1000 = 1500 ms. The steps below stop at 499, 1499 and 1500,
  // just before and at these moments.
  await vi.advanceTimersByTimeAsync(499)
  expect(load).toHaveBeenCalledTimes(1)
  await vi.advanceTimersByTimeAsync(1000)
  expect(load).toHaveBeenCalledTimes(2)
  await vi.advanceTimersByTimeAsync(1)
  await outcome
  expect(load).toHaveBeenCalledTimes(3)
})

test('a page that is broken itself is not tried again, not even offline', async () => {
  goOffline()
  load.mockRejectedValue(new Error('x is not a function'))
  await expect(loadRouteComponent(load)()).rejects.toThrow('x is not a function')
  expect(load).toHaveBeenCalledTimes(1)
})

test.each([
  ['/programs', 'Клиенты', '/clients'],
  ['/c/progress', 'Тренировки', '/c/training'],
])(
  'offline, %s shows the way to what is stored, then comes by itself',
  async (path, name, href) => {
    goOffline()
    load.mockRejectedValue(missing)
    const children = [{ path: ':page(.*)', component: loadRouteComponent(load) }]
    const layout = { template: '<RouterView />' }
    const router = createRouter({
      history: createMemoryHistory(),
      routes: [
        { path: '/c', component: layout, children },
        { path: '/', component: layout, children },
      ],
    })
    await router.push(path)
    const screen = await render({ template: '<RouterView />' }, { global: { plugins: [router] } })
    await expect.element(screen.getByText('Раздел недоступен оффлайн')).toBeVisible()
    await expect.element(screen.getByRole('link', { name })).toHaveAttribute('href', href)
    expect(load).toHaveBeenCalledTimes(1)

    load.mockResolvedValue(page)
    // navigator.onLine still reads false here: the healthy server alone brings the page back.
    markServerHealthy()
    await expect.element(screen.getByText('Программы')).toBeVisible()
  },
)
