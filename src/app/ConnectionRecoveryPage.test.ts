/*
 * Checks when the recovery page sends people on, and where to. The tests set the connectivity
 * state directly, `fetch` fails unless a test replaces its answer, and an in-memory router with a
 * catch-all route shows where the page went. `open` enters the page with a redirect target and
 * returns what the tests look at.
 */
import { beforeEach, expect, test, vi } from 'vitest'
import { render } from 'vitest-browser-vue'
import { createMemoryHistory, createRouter } from 'vue-router'

import { clearReachable, markServerDegraded, markServerHealthy } from '@/core/connectivity'

import ConnectionRecoveryPage from './ConnectionRecoveryPage.vue'

beforeEach(() => {
  vi.stubGlobal('fetch', vi.fn<typeof fetch>().mockRejectedValue(new TypeError('Failed to fetch')))
  // Vitest runs the returned function after each test. The connectivity state outlives a test, so
  // it is put back to healthy.
  return () => {
    vi.unstubAllGlobals()
    markServerHealthy()
  }
})

async function open(redirect: string) {
  const router = createRouter({
    history: createMemoryHistory(),
    routes: [
      { path: '/connection', component: ConnectionRecoveryPage },
      { path: '/:page(.*)*', component: { render: () => 'Дальше' } },
    ],
  })
  await router.push({ path: '/connection', query: { redirect } })
  const screen = await render({ template: '<RouterView />' }, { global: { plugins: [router] } })
  return { router, screen, path: () => router.currentRoute.value.path }
}

test('the page goes on by itself as soon as the server answers, and not before', async () => {
  markServerDegraded()
  const { screen, path } = await open('/clients')
  await expect.element(screen.getByText('Сервер временно недоступен')).toBeVisible()
  await expect
    .element(screen.getByRole('link', { name: 'Вернуться на экран входа' }))
    .toHaveAttribute('href', '/welcome')

  // Offline and with reachability cleared, the page has to change its message from a server fault
  // to a missing connection.
  vi.spyOn(navigator, 'onLine', 'get').mockReturnValue(false)
  clearReachable()
  await expect.element(screen.getByText('Нет подключения к интернету')).toBeVisible()
  expect(screen.getByRole('link').query()).toBeNull()
  expect(path()).toBe('/connection')

  markServerHealthy()
  await vi.waitFor(() => expect(path()).toBe('/clients'))
})

test('a failed check leaves the page, a good one never leads to another host', async () => {
  markServerDegraded()
  // A browser reads a target with two leading slashes as another host, so the page has to fall
  // back to `/`.
  const { screen, path } = await open('//evil.example/x')
  const retry = screen.getByRole('button', { name: 'Попробовать снова' })
  await retry.click()
  // The button is enabled again when the failed check is over; the path is compared after that.
  await expect.element(retry).toBeEnabled()
  expect(path()).toBe('/connection')
  // Even a 401 is an answer, so it proves that the server can be reached.
  vi.mocked(fetch).mockResolvedValue(new Response(null, { status: 401 }))
  await retry.click()
  await vi.waitFor(() => expect(path()).toBe('/'))
})

test('who is sent back although the service answers gets another try by itself', async () => {
  markServerDegraded()
  const { router, path } = await open('/clients')
  const attempts: string[] = []
  // Turns the first attempt back with its target as the redirect and lets the second pass. The way
  // to `/connection` is let through uncounted, or the guard would redirect its own redirect.
  router.beforeEach(({ path: wanted, fullPath }) => {
    if (wanted === '/connection') return true
    attempts.push(wanted)
    return attempts.length > 1 || { path: '/connection', query: { redirect: fullPath } }
  })
  markServerHealthy()
  // Longer than the default second of `waitFor`, as the page has to try twice.
  await vi.waitFor(() => expect(path()).toBe('/clients'), { timeout: 3000 })
  expect(attempts).toEqual(['/clients', '/clients'])
})

test('with a connection there is nothing to wait for', async () => {
  const { path } = await open('/clients')
  await vi.waitFor(() => expect(path()).toBe('/clients'))
})
