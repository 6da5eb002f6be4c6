/*
 * Checks which page a link leads to and that a link isn't followed twice. The table covers the
 * translation of addresses alone. The second test plays several launches with the same launch
 * link, each with a new router and application, while the browser's storage carries over what was
 * already followed.
 */
import { expect, test, vi } from 'vitest'
import { createMemoryHistory, createRouter } from 'vue-router'

import { getNativeApp } from '@/core/nativeApp'
import { playNativeApp } from '@/testing/fakeNativeApp'

import { findLinkedPage, followLinks } from './links'

// Null means that the link opens no page: a foreign host, a sign-in or sign-out callback, or no
// valid address. Repeated leading slashes shrink to one, because a path with two would name
// another host.
test.each([
  ['palvano:///clients', '/clients'],
  ['PALVANO://c/training?week=2#monday', '/c/training?week=2#monday'],
  ['palvano:////elsewhere.example', '/elsewhere.example'],
  ['https://app.palvano.example/invite/Tz7w', '/invite/Tz7w'],
  ['https://app.palvano.example//elsewhere.example', '/elsewhere.example'],
  ['https://app.palvano.example/?verified=1&from=mail', '/welcome?verified=1&from=mail'],
  ['https://app.palvano.example', '/'],
  ['https://elsewhere.example/clients', null],
  ['palvano://callback?code=1&state=2', null],
  ['palvano://callback#code=1', null],
  ['palvano://logout-callback', null],
  ['nonsense', null],
])('"%s" leads to %s', (url, page) => {
  expect(findLinkedPage(url)).toBe(page)
})

test('each link is followed once, though shells tell of some again', async () => {
  sessionStorage.clear()
  localStorage.clear()
  const url = 'palvano://clients'
  const closeSignIn = vi.fn<() => void>()

  async function start(canRestore = true) {
    const tell = playNativeApp({ getLaunchUrl: async () => ({ url }) })
    const app = getNativeApp()
    const component = { render: () => null }
    const router = createRouter({
      history: createMemoryHistory(),
      routes: [{ path: '/:page(.*)', component }],
    })
    await router.push('/')
    const isOpenedByLink = await followLinks(router, {
      app,
      closeSignIn,
      canRestore: () => canRestore,
    })
    return { tell, router, isOpenedByLink, getPath: () => router.currentRoute.value.fullPath }
  }

  const cold = await start()
  expect(cold.isOpenedByLink).toBe(true)
  expect(cold.getPath()).toBe('/clients')
  await cold.router.push('/')
  // The shell repeats the link that launched the application, which must not lead away from the
  // home page again.
  cold.tell('appUrlOpen', { url })
  cold.tell('appUrlOpen', { url: 'https://app.palvano.example/programs' })
  await expect.poll(cold.getPath).toBe('/programs')
  // One call in total for the launch and both events.
  expect(closeSignIn).toHaveBeenCalledOnce()

  const reloaded = await start()
  expect(reloaded.isOpenedByLink).toBe(false)
  expect(reloaded.getPath()).toBe('/')
  // After the reload the launch link was skipped, but the same address arriving as an event is
  // followed.
  reloaded.tell('appUrlOpen', { url })
  await expect.poll(reloaded.getPath).toBe('/clients')

  sessionStorage.clear() // the system has ended the application
  expect((await start()).isOpenedByLink).toBe(false)
  // Without a page to restore, the known launch link is followed after all.
  expect((await start(false)).isOpenedByLink).toBe(true)
  // Links may carry private data, so their addresses must not remain in storage.
  expect(JSON.stringify([localStorage, sessionStorage])).not.toContain('clients')
})
