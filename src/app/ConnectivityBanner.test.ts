/*
 * Checks the banner with a signed-in trainer whose token refresh fails. The failed refresh makes
 * the banner appear, and its button has to bring the session back to online mode once `fetch`
 * works again.
 */
import { afterEach, expect, test, vi } from 'vitest'
import { render } from 'vitest-browser-vue'

import { markServerHealthy } from '@/core/connectivity'
import { signInAsTrainer } from '@/testing/fakeSession'

import ConnectivityBanner from './ConnectivityBanner.vue'

afterEach(() => {
  vi.unstubAllGlobals()
  markServerHealthy()
})

test('the strip shows also when only the identity server is away, and asks it again', async () => {
  vi.spyOn(console, 'warn').mockImplementation(() => {})
  const { auth, pinia } = await signInAsTrainer(() => undefined)
  const screen = await render(ConnectivityBanner, { global: { plugins: [pinia] } })
  expect(screen.getByRole('status').query()).toBeNull()
  // Keeps the `fetch` in use since the sign-in, so that it can be put back when the outage ends.
  const whenThere = fetch
  vi.stubGlobal('fetch', () => Promise.reject(new TypeError('Failed to fetch')))
  await auth.refreshToken()
  await expect.element(screen.getByText('Сервер временно недоступен')).toBeVisible()
  vi.stubGlobal('fetch', whenThere)
  await screen.getByRole('button', { name: 'Проверить' }).click()
  await expect.poll(() => auth.authMode).toBe('online')
  // Stops the store's effects, so they don't run on into later tests.
  auth.$dispose()
})
