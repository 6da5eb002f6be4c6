/*
 * Checks that followForeground holds back queries and the outbox until an old token is renewed.
 * The tests send native events through tell, move the faked clock to simulate time in the
 * background, and watch focusManager and the condition given to the mocked outbox. Only Date is
 * faked, so polling still runs on real timers.
 */
import { focusManager } from '@tanstack/vue-query'
import { beforeEach, expect, test, vi } from 'vitest'

import { getNativeApp } from '@/core/nativeApp'
import * as outbox from '@/core/outbox'
import type { AuthStore } from '@/identity/authStore'
import { playNativeApp } from '@/testing/fakeNativeApp'

import { followForeground } from './foreground'

vi.mock('@/core/outbox')

const HOUR = 60 * 60 * 1000

// The returned function runs after each test. focusManager is shared by the whole module graph,
// and undefined lets it detect the focus by itself again.
beforeEach(() => {
  vi.useFakeTimers({ toFake: ['Date'] })
  return () => {
    vi.useRealTimers()
    focusManager.setFocused(undefined)
  }
})

async function open(auth: Partial<AuthStore>) {
  const tell = playNativeApp()
  const app = getNativeApp()
  await followForeground(app, auth as AuthStore)
  // Calls the registered condition anew each time, since its result depends on the current state
  // of followForeground.
  const isHeld = () => vi.mocked(outbox.holdOutbox).mock.lastCall?.[0]()
  return { tell, isHeld }
}

test('after a while in the pocket nothing is asked or sent before the token is fresh', async () => {
  // Replaced by the promise's resolver once refreshToken is called, so the test decides when the
  // renewal ends.
  let renewed = (_isSignedIn: boolean): void => undefined
  const refreshToken = vi.fn<() => Promise<boolean>>(
    () => new Promise((resolve) => (renewed = resolve)),
  )
  const { tell, isHeld } = await open({ isAuthenticated: true, authMode: 'online', refreshToken })
  expect(isHeld()).toBe(false)
  tell('appStateChange', { isActive: false })
  expect(isHeld()).toBe(false) // just after leaving, writes may still be sent
  vi.setSystemTime(Date.now() + HOUR)
  expect(isHeld()).toBe(true)

  tell('appStateChange', { isActive: true })
  // One return can cause both events. The second finds the application active already and must not
  // start another renewal.
  tell('resume', undefined)
  expect(refreshToken).toHaveBeenCalledOnce()
  expect(focusManager.isFocused()).toBe(false)
  // The application is active again, so it is now the running renewal that holds the outbox.
  expect(isHeld()).toBe(true)
  renewed(true)
  await expect.poll(() => focusManager.isFocused()).toBe(true)
  expect(isHeld()).toBe(false)
  expect(outbox.requestOutboxSync).toHaveBeenCalledOnce()
})

// The first case stays below the reserve of 60,000 ms; the second exceeds it but has no session to
// renew.
test.each([
  ['a glance elsewhere', { isAuthenticated: true }, 1000],
  ['nobody signed in', { isAuthenticated: false }, HOUR],
])('%s needs no new token', async (_, auth, time) => {
  const refreshToken = vi.fn<() => Promise<boolean>>()
  const { tell } = await open({ ...auth, refreshToken })
  tell('pause', undefined)
  vi.setSystemTime(Date.now() + time)
  tell('resume', undefined)
  await expect.poll(() => focusManager.isFocused()).toBe(true)
  expect(refreshToken).not.toHaveBeenCalled()
})

test('a session that could not be renewed leaves the page usable', async () => {
  vi.spyOn(console, 'warn').mockReturnValue()
  const refreshToken = () => Promise.reject(new Error('No network'))
  const { tell, isHeld } = await open({ isAuthenticated: true, refreshToken })
  tell('pause', undefined)
  vi.setSystemTime(Date.now() + HOUR)
  tell('resume', undefined)
  await expect.poll(() => focusManager.isFocused()).toBe(true)
  // A failed renewal must also clear its promise, or the outbox would stay held.
  expect(isHeld()).toBe(false)
})
