/*
 * Opens addresses with the application's real route table and checks where each one ends, under
 * which title and behind which guard. The guards are replaced by mocks that let everybody in
 * unless a test says otherwise, so the number of their calls shows which area an address belongs
 * to.
 */
import { beforeEach, expect, test, vi } from 'vitest'

import { createAppQueryClient } from '@/core/queryClient'

import { routes } from '.'
import { createAppRouter } from '../router'

type Guard = (to: { fullPath: string; query: object }) => Promise<unknown>

const trainerGuard = vi.fn<Guard>()
const clientGuard = vi.fn<Guard>()

// Vitest moves this call above the imports, so the factory runs before the two constants above
// have values. The arrow functions look the mocks up only when a guard is called; naming
// `trainerGuard` directly here would throw a ReferenceError.
vi.mock('@/identity/guards', () => ({
  trainerRouteGuard: (to: Parameters<Guard>[0]) => trainerGuard(to),
  clientRouteGuard: (to: Parameters<Guard>[0]) => clientGuard(to),
  identifyVisitor: () => undefined,
}))

// Mocked, as these pages import many modules that don't matter for routes.
vi.mock('@/client-card/ClientCardPage.vue', () => ({ default: {} }))
vi.mock('@/client-card/overview/ClientOverviewTab.vue', () => ({ default: {} }))

beforeEach(() => {
  createAppQueryClient()
  trainerGuard.mockResolvedValue(true)
  clientGuard.mockResolvedValue(true)
  const address = location.pathname + location.search
  // Vitest runs the returned function after each test. It puts back the address read before the
  // test, so that a path opened by one test isn't left for the next.
  return () => history.replaceState(null, '', address)
})

const open = async (path: string) => {
  const router = createAppRouter(routes)
  await router.push(path)
  return router
}

// Redirects are resolved before `beforeEnter` runs, so "/clients/42", which becomes
// "/clients/42/overview", still counts one call of the trainer's guard. "/about/" ends at the
// not-found page because it is the first navigation of a new router.
test.each([
  ['/clients/42', '/clients/42/overview', 'Клиент', 'trainer'],
  ['/clients/42/food-diary', '/clients/42/nutrition', 'Клиент', 'trainer'],
  ['/clients/at-risk', '/clients/at-risk', 'Клиенты с риском', 'trainer'],
  ['/redflags', '/redflags', 'Каталог сигналов', 'trainer'],
  ['/c/food-diary', '/c/nutrition', 'Дневник питания', 'client'],
  ['/invite/Tz7wRb2dLx9H', '/invite', 'Приглашение', null],
  ['/join/abc', '/join', 'Онбординг', null],
  ['/about/', '/about/', 'Страница не найдена', null],
  ['/c/missing-page', '/c/missing-page', 'Страница не найдена', null],
  ['/anything', '/anything', 'Страница не найдена', null],
])('%s opens %s, "%s"', async (address, path, title, area) => {
  const { currentRoute } = await open(address)
  expect([currentRoute.value.path, currentRoute.value.meta.title]).toEqual([path, title])
  expect(trainerGuard).toHaveBeenCalledTimes(area === 'trainer' ? 1 : 0)
  expect(clientGuard).toHaveBeenCalledTimes(area === 'client' ? 1 : 0)
})

test('a confirmed e-mail is taken note of on any page of the trainer', async () => {
  const router = await open('/clients')
  await router.push('/?verified=0')
  // Still the one call made for "/clients": `beforeEnter` isn't run again between children of the
  // same parent route. With "verified=1" the guard must be asked nevertheless, and its answer
  // becomes the new address.
  expect(trainerGuard).toHaveBeenCalledTimes(1)
  trainerGuard.mockResolvedValue('/welcome?verified=1')
  await router.push('/?verified=1')
  expect(router.currentRoute.value.fullPath).toBe('/welcome?verified=1')
})
