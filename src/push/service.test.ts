/*
 * Checks that push settings are looked up again when only the built-in configuration is known. The
 * first load fails, so pushes count as offered although no token can be had; after the server
 * answers, the same call yields a stream address.
 */
import { expect, test, vi } from 'vitest'

import { loadAppConfig } from '@/core/config'

import { dropPushToken, getPushToken, isPushOffered } from './service'

test('a page that began with what is built in finds out who sends the pushes', async () => {
  const fetchFile = vi.fn<typeof fetch>().mockRejectedValue(new TypeError('Failed to fetch'))
  vi.stubGlobal('fetch', fetchFile)
  await loadAppConfig()
  expect(isPushOffered()).toBe(true)
  const getToken = () => getPushToken({} as ServiceWorkerRegistration)
  await expect(getToken()).rejects.toThrow('Nobody sends pushes here')

  // The next call reloads the configuration by itself. The token is this URL plus a random UUID,
  // stored until it is dropped, hence equal on the second call and different after the drop.
  fetchFile.mockResolvedValue(Response.json({ pushStreamUrl: '/_push' }))
  const token = await getToken()
  expect(token).toMatch(/^\/_push\/./)
  await expect(getToken()).resolves.toBe(token)
  dropPushToken()
  await expect(getToken()).resolves.not.toBe(token)
})
