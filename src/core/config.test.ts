/*
 * Tests how `/config.json` and the built-in defaults combine, and which source is reported
 * afterwards. The module keeps its state in variables, so each test loads a fresh instance through
 * `load` and answers its request through a stubbed `fetch`. The `settings` object is not loaded
 * anew and stays shared by all instances.
 */
import { beforeEach, expect, onTestFinished, test, vi } from 'vitest'

import type * as ConfigModule from './config'
import { settings } from './settings'

const firebase = {
  apiKey: 'a',
  authDomain: 'b',
  projectId: 'c',
  storageBucket: 'd',
  messagingSenderId: 'e',
  appId: 'f',
  vapidKey: 'g',
}

let pageLoads = 0
let fetchFile: ReturnType<typeof vi.fn<typeof fetch>>

beforeEach(() => {
  // Changes the query that `load` imports with. Without it a test would get the configuration that
  // an earlier one has already loaded.
  pageLoads += 1
  fetchFile = vi.fn<typeof fetch>()
  vi.stubGlobal('fetch', fetchFile)
  // Vitest runs a function returned from `beforeEach` as the cleanup after the test.
  return () => void vi.unstubAllGlobals()
})

/**
 * Loads the module anew, as a new page does: a different query makes the browser create another instance.
 */
const load = (): Promise<typeof ConfigModule> =>
  import(/* @vite-ignore */ `./config.ts?page=${pageLoads}`)

/**
 * Hands out one `Response` object, whose body can be read only once. A test that reads the file
 * twice needs a second `answer`.
 */
const answer = (body: unknown): void => void fetchFile.mockResolvedValue(Response.json(body))

// The blank `apiUrl` and the text 'true' in place of a boolean are passed over, while the realm
// and the complete push block are taken.
test('a file overrides only what it fills in with the right type', async () => {
  answer({
    apiUrl: '  ',
    keycloakRealm: 'other',
    iosSameOriginTokenRelayEnabled: 'true',
    firebase,
  })
  const { loadAppConfig, getAppConfig, getAppConfigSource } = await load()
  await loadAppConfig()
  expect(getAppConfig()).toEqual({
    apiUrl: '/api/v1.0',
    iosSameOriginTokenRelayEnabled: false,
    keycloakUrl: 'http://localhost:18080',
    keycloakRealm: 'other',
    keycloakClientId: 'palvano-auth-client',
    firebase,
  })
  expect(getAppConfigSource()).toBe('server')
})

// One blank, missing or non-text value out of seven is enough to lose the block.
test.each([{ vapidKey: ' ' }, { vapidKey: undefined }, { appId: 7 }])(
  'an incomplete push block is dropped whole: %o',
  async (gap) => {
    answer({ firebase: { ...firebase, ...gap } })
    const { loadAppConfig } = await load()
    expect(await loadAppConfig()).not.toHaveProperty('firebase')
  },
)

test.each([
  ['a list', () => Promise.resolve(Response.json([]))],
  ['no JSON', () => Promise.resolve(new Response('<html>'))],
  ['404', () => Promise.resolve(Response.json({ apiUrl: '/x' }, { status: 404 }))],
  ['no network', () => Promise.reject(new TypeError('Failed to fetch'))],
])('%s leaves the built-in defaults', async (_, respond) => {
  fetchFile.mockImplementation(respond)
  const { loadAppConfig, getAppConfigSource } = await load()
  expect(await loadAppConfig()).toMatchObject({ apiUrl: '/api/v1.0' })
  expect(getAppConfigSource()).toBe('fallback')
})

// The first request fails and leaves the source at 'fallback', so `completeAppConfig` asks again.
// After that the source is 'server', and the second call sends nothing: two requests in all.
test('what a start could not read is read before it counts', async () => {
  fetchFile.mockRejectedValueOnce(new TypeError('Failed to fetch'))
  const { loadAppConfig, completeAppConfig, getAppConfig } = await load()
  await loadAppConfig()
  answer({ keycloakUrl: 'https://id.example' })
  await completeAppConfig()
  expect(getAppConfig().keycloakUrl).toBe('https://id.example')
  await completeAppConfig()
  expect(fetchFile).toHaveBeenCalledTimes(2)
})

test('a file that never comes does not hold up the start', async () => {
  fetchFile.mockImplementation(
    (_, init) =>
      new Promise((_resolve, reject) => {
        // The promise settles only through the abort signal, which fires after 10 seconds.
        // `loadAppConfig` gives up waiting after 3, so the defaults are in place before that.
        init?.signal?.addEventListener('abort', () => reject(init.signal?.reason))
      }),
  )
  const { loadAppConfig, getAppConfigSource } = await load()
  await loadAppConfig()
  expect(getAppConfigSource()).toBe('fallback')
})

test('the public origin takes only push settings from the file, read once by calls of one moment', async () => {
  const { publicOrigin } = settings
  // Registered before the change, so that the shared object is restored even if an expectation
  // fails.
  onTestFinished(() => void Object.assign(settings, { publicOrigin }))
  Object.assign(settings, { publicOrigin: location.origin })
  answer({ apiUrl: '/api/v9', keycloakUrl: 'https://id.example', firebase })
  const { loadAppConfig, reloadAppConfig, getAppConfig, getAppConfigSource } = await load()
  const builtIn = await loadAppConfig()
  expect(builtIn).toMatchObject({ iosSameOriginTokenRelayEnabled: true })
  expect(fetchFile).not.toHaveBeenCalled()
  // The second call finds the first one's read still under way and gets the same promise.
  await Promise.all([reloadAppConfig(), reloadAppConfig()])
  expect(fetchFile).toHaveBeenCalledTimes(1)
  // The file's `apiUrl` and `keycloakUrl` are ignored here; only its push block is added to the
  // defaults.
  expect(getAppConfig()).toEqual({ ...builtIn, firebase })
  expect(getAppConfigSource()).toBe('server')
})
