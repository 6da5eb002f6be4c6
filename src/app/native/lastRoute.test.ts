/*
 * Checks which page is opened again after a restart. Each call of start plays one launch with a
 * new router, while localStorage carries the remembered page from one launch to the next. The
 * faked Date stands still unless a test moves it, so ages can be compared exactly.
 */
import { beforeEach, expect, test, vi } from 'vitest'
import { createMemoryHistory, createRouter } from 'vue-router'

import { rememberRoutes, restoreLastRoute } from './lastRoute'

const HOUR = 60 * 60 * 1000
const component = { render: () => null }

/** Starts the router on a page, like the start of the application. */
async function start(path = '/', scope: string | null = 'anna') {
  const router = createRouter({
    history: createMemoryHistory(),
    routes: [
      {
        path: '/',
        component,
        children: [
          { path: '', name: 'dashboard', component },
          { path: 'clients', component },
        ],
      },
      { path: '/c', component, children: [{ path: '', name: 'c-home', component }] },
      { path: '/welcome', component },
    ],
  })
  await router.push(path)
  const restored = await restoreLastRoute(router, scope)
  // Must follow the restoring: it stores the current page at once and would overwrite the record
  // of the previous launch.
  rememberRoutes(router, () => scope)
  return { router, restored, path: router.currentRoute.value.fullPath }
}

beforeEach(() => {
  localStorage.clear()
  vi.useFakeTimers({ toFake: ['Date'] })
  return () => vi.useRealTimers()
})

/**
 * What differs from the usual case; a field left out falls back to the defaults below and in
 * start.
 */
interface Return {
  left?: string
  after?: number
  to?: string
  as?: string
}

// Exactly two hours still count, one millisecond more doesn't. The page /c is stored but refused
// on return, while the last three addresses aren't stored at all.
test.each<[string, Return, string]>([
  ['after two hours', {}, '/clients?page=2'],
  ['a moment later', { after: 2 * HOUR + 1 }, '/'],
  ['with a clock set back', { after: -1 }, '/'],
  ['as somebody else', { as: 'boris' }, '/'],
  ['on a page of its own', { to: '/clients' }, '/clients'],
  ['from a home page', { left: '/c' }, '/'],
  ['from a page for everybody', { left: '/welcome' }, '/'],
  ['from an address that counts once', { left: '/clients?redirect=x' }, '/'],
  ['from an endless address', { left: `/clients?a=${'a'.repeat(2048)}` }, '/'],
])('whoever comes back %s', async (_, { left, after = 2 * HOUR, to, as }, path) => {
  await start(left ?? '/clients?page=2')
  vi.setSystemTime(Date.now() + after)
  const { restored, path: found } = await start(to, as)
  expect(found).toBe(path)
  expect(restored).toEqual(path === '/clients?page=2' ? { ageMs: after } : null)
})

test('the time counts from the last look at the application', async () => {
  await start('/clients')
  vi.setSystemTime(Date.now() + 3 * HOUR)
  vi.spyOn(document, 'hidden', 'get').mockReturnValue(true)
  document.dispatchEvent(new Event('visibilitychange'))
  vi.setSystemTime(Date.now() + HOUR)
  // The page was opened four hours ago, beyond the limit, but hiding the document renewed its
  // time.
  expect((await start()).restored).toEqual({ ageMs: HOUR })
})
