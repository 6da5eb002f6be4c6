/*
 * Plays whole sign-in stories against a fake phone and a fake identity server. The `phone` object
 * outlives each call of `openApplication`, which builds a new store, so a second call within a
 * test stands for a restart. The fake plugins read `phone` whenever they are called and send their
 * events through it, so a test steers them by changing its fields. Since the secure storage is
 * written in the background, tests poll for its content instead of reading it once.
 */
import { createPinia, setActivePinia } from 'pinia'
import { afterEach, beforeEach, expect, test, vi } from 'vitest'

import { loadAppConfig } from '@/core/config'
import { markServerHealthy } from '@/core/connectivity'
import { ExplainedError } from '@/core/errors'
import type { SecureStorage } from '@/core/nativeSecureStorage'
import { issueTokens, startFakeIdentityServer } from '@/testing/fakeIdentityServer'

import { useAuthStore, type AuthStore } from '../authStore'
import { setRouteReplacer } from '../navigation'
import { readStoredWebTokens } from '../webTokenStorage'
import { isCallbackUrl } from './callbackUrl'
import { openSecureTokens } from './secureTokens'
import type { AuthSession } from './signInWindow'
import { startShellSession } from './start'

// The scheme may be in upper or lower case, but the rest must match exactly: after `palvano` is
// cut off, `://Callback` and `://callbacks` fail the pattern. A fragment is refused even behind a
// valid query, while an empty query passes.
test.each([
  ['palvano://callback', true],
  ['PALVANO://callback?', true],
  ['palvano://callback?code=1&state=2', true],
  ['palvano://callback/', false],
  ['palvano://callback#code=1', false],
  ['palvano://callback?code=1#top', false],
  ['palvano://callbacks', false],
  ['palvano://Callback', false],
  ['https://callback', false],
  [undefined, false],
])('%s is an answer of the identity server: %s', (url, isAnswer) => {
  expect(isCallbackUrl(url)).toBe(isAnswer)
})

/** The phone's state, which stays when the application is started again. */
const phone = {
  kept: new Map<string, string>(),
  isLocked: false,
  hasStartedBefore: false,
  /** Plays the person on the identity server's page. */
  answer: (_query: URLSearchParams): void => undefined,
  opened: [] as URL[],
  events: new EventTarget(),
}

const tell = (name: string, detail?: unknown): void =>
  void phone.events.dispatchEvent(new CustomEvent(name, { detail }))

/**
 * A null `state` becomes the text `null`, which matches no sign-in.
 */
const comeBack = (state: string | null): void =>
  tell('appUrlOpen', { url: `palvano://callback?code=code&state=${state}` })

async function addListener(name: string, listener: (event: never) => void) {
  // Plugin listeners expect the bare payload, so `detail` is unwrapped. Removal needs this same
  // function, not the `listener` that was passed in.
  const hear = (event: Event): void => listener((event as CustomEvent).detail as never)
  phone.events.addEventListener(name, hear)
  return { remove: async () => phone.events.removeEventListener(name, hear) }
}

const NOTHING = 'Item with given key does not exist'

const secureStorage: SecureStorage = {
  async get({ key }) {
    // A locked phone fails with the same error as a missing key, so the code under test can't tell
    // the two apart by the message.
    const value = phone.isLocked ? undefined : phone.kept.get(key)
    if (value === undefined) throw new Error(NOTHING)
    return { value }
  },
  async set({ key, value }) {
    if (phone.isLocked) throw new Error('error')
    phone.kept.set(key, value)
    return { value: true }
  },
  async remove({ key }) {
    // Removing a missing key fails, which is why `openSecureTokens` looks for the key before it
    // removes it.
    if (!phone.kept.delete(key)) throw new Error(NOTHING)
    return { value: true }
  },
  async clear() {
    phone.kept.clear()
    return { value: true }
  },
  // A locked phone reports no keys instead of failing. Only the mark in `localStorage` then shows
  // that tokens exist.
  keys: async () => ({ value: phone.isLocked ? [] : [...phone.kept.keys()] }),
}

const authSession = {
  start: vi.fn<AuthSession['start']>(),
  cancel: vi.fn<AuthSession['cancel']>(),
}

let server: ReturnType<typeof startFakeIdentityServer>
const pages: AuthStore[] = []

/**
 * The shell is started before the store is created, and a new Pinia keeps the store apart from
 * those of earlier starts. Earlier pages aren't closed here; they live on until `afterEach`.
 */
async function openApplication(): Promise<AuthStore> {
  await startShellSession({
    app: { addListener },
    browser: {
      addListener,
      async open({ url }) {
        const address = new URL(url)
        phone.opened.push(address)
        // With the default answer, the event is sent before `open` resolves, so a listener added
        // after `open` would miss it.
        phone.answer(address.searchParams)
      },
      close: async () => undefined,
    },
    authSession,
    secureStorage,
    // Read at each call, so a test can change it between two starts.
    hasStartedBefore: async () => phone.hasStartedBefore,
  })
  setActivePinia(createPinia())
  const page = useAuthStore()
  pages.push(page)
  await page.init()
  return page
}

/**
 * `restoreAllMocks` in `afterEach` ends this, so each test that needs an iPhone calls it before
 * opening the application.
 */
const playIPhone = () =>
  vi
    .spyOn(navigator, 'userAgent', 'get')
    .mockReturnValue('Mozilla/5.0 (iPhone; CPU iPhone OS 18_6)')

beforeEach(async () => {
  localStorage.clear()
  phone.kept.clear()
  phone.isLocked = false
  phone.hasStartedBefore = false
  phone.opened = []
  // By default the person signs in at once, with the `state` of the page that was opened.
  phone.answer = (query) => comeBack(query.get('state'))
  vi.stubGlobal('Capacitor', { isNativePlatform: () => true })
  server = startFakeIdentityServer()
  server.knows = 'u1'
  setRouteReplacer(async () => undefined)
  await loadAppConfig()
})

afterEach(() => {
  // `splice(0)` empties the list as well, so the next test doesn't dispose these stores again.
  for (const page of pages.splice(0)) page.$dispose()
  vi.restoreAllMocks()
  vi.unstubAllGlobals()
  // Tests take the server down, and what the application knows of that must not reach the next
  // test.
  markServerHealthy()
})

test('people sign in beside the page, stay signed in, and leave nothing when they sign out', async () => {
  const page = await openApplication()
  expect(await page.login('/clients')).toBe(true)
  expect(page).toMatchObject({ isAuthenticated: true, user: { identityId: 'u1' } })
  const [address] = phone.opened
  expect(address?.pathname).toMatch(/\/protocol\/openid-connect\/auth$/)
  expect(Object.fromEntries(address?.searchParams ?? [])).toMatchObject({
    redirect_uri: 'palvano://callback',
    scope: 'openid profile email offline_access',
    code_challenge: expect.stringMatching(/^[\w-]{43}$/),
  })
  await expect.poll(() => [...phone.kept.values()].join()).toContain(page.accessToken)
  expect(JSON.stringify({ ...localStorage })).not.toContain(page.accessToken)

  // The restarted application can't reach the server, so the session and its access token have to
  // come from the phone.
  server.isDown = true
  const offline = await openApplication()
  expect(offline).toMatchObject({ isAuthenticated: true, accessToken: page.accessToken })
  server.isDown = false

  const later = await openApplication()
  await later.logout()
  expect(later.isAuthenticated).toBe(false)
  await expect.poll(() => phone.kept.size).toBe(0)
  // This answer only checks the address and doesn't come back. `login` thus stays pending and
  // can't be awaited until `comeBack` is called below.
  phone.answer = (query) => void expect(query.get('prompt')).toBe('login')
  void later.login()
  // Restarts open no page: the two are the first sign-in and this one.
  await expect.poll(() => phone.opened).toHaveLength(2)
  comeBack(phone.opened[1]?.searchParams.get('state') ?? null)
  await expect.poll(() => later.isAuthenticated).toBe(true)
})

test('whoever signs out offline is signed out on the identity server, if that is there', async () => {
  await (await openApplication()).login()
  server.isDown = true
  const offline = await openApplication()
  // The page started offline, and the server returns only now, just before the sign-out.
  server.isDown = false
  // Read before `logout`, which removes the stored tokens.
  const { refreshToken } = readStoredWebTokens() ?? {}
  await offline.logout()
  expect(server.signedOut).toEqual([refreshToken])
})

test('whoever closes the page of the identity server stays where they are', async () => {
  const page = await openApplication()
  phone.answer = () => tell('browserFinished')
  expect(await page.register()).toBe(false)
  expect(phone.opened[0]?.pathname).toMatch(/registrations$/)

  // The closing event alone must not count as a cancellation at once: the answer follows 400
  // milliseconds later and still has to succeed.
  phone.answer = (query) => {
    tell('browserFinished') // some phones report this before the answer
    setTimeout(() => comeBack(query.get('state')), 400)
  }
  expect(await page.login()).toBe(true)
})

test.each(['an Android phone', 'an iPhone'])(
  'on %s, people have half an hour to register, and hear when it is over',
  async (name) => {
    if (name === 'an iPhone') playIPhone()
    const page = await openApplication()
    phone.answer = () => undefined
    // The iPhone's window never answers, just as the browser doesn't for Android.
    authSession.start.mockReturnValue(new Promise(() => undefined))
    authSession.cancel.mockResolvedValue()
    vi.useFakeTimers({ toFake: ['setTimeout', 'clearTimeout'] })
    const failed = vi.fn<(error: unknown) => void>()
    // The handler is attached at once, so the later rejection is never unhandled, and
    // `registering` itself resolves.
    const registering = page.register().catch(failed)
    // One of the two counts rises, depending on the phone. The clock may only move after that, or
    // the minutes would pass before the window is open.
    await vi.waitFor(() =>
      expect(phone.opened.length + authSession.start.mock.calls.length).toBe(1),
    )
    // After 29 minutes nothing has failed; one more minute completes the half hour.
    await vi.advanceTimersByTimeAsync(29 * 60_000)
    expect(failed).not.toHaveBeenCalled()
    await vi.advanceTimersByTimeAsync(60_000)
    await registering
    vi.useRealTimers()
    expect(failed).toHaveBeenCalledWith(new ExplainedError('Время ожидания входа истекло'))
  },
)

test('an answer to another question signs nobody in', async () => {
  const page = await openApplication()
  phone.answer = () => comeBack('of another question')
  // The error has none of the window's codes, so `authenticateNative` passes it on and it isn't
  // mistaken for a closed window.
  await expect(page.login()).rejects.toThrow('state mismatch')
  expect(page.isAuthenticated).toBe(false)
})

test('an iPhone signs in through a window of its own, and finds nothing of a deleted application', async () => {
  playIPhone()
  // These tokens have no mark in `localStorage`, and `hasStartedBefore` is false: together that
  // means a new installation, which clears them.
  phone.kept.set('palvano.auth.tokens', JSON.stringify(issueTokens('u2')))
  const page = await openApplication()
  expect([page.isAuthenticated, phone.kept.size]).toEqual([false, 0])

  authSession.start.mockRejectedValueOnce(Object.assign(new Error('closed'), { code: 'CANCELLED' }))
  expect(await page.login()).toBe(false)
  authSession.start.mockImplementation(async ({ state }) => ({
    callbackUrl: `palvano://callback?code=code&state=${state}`,
  }))
  expect(await page.login('/', { promptLogin: true })).toBe(true)
  // The plugin gets 32 characters of `state` from 24 random bytes and 43 from the 32-byte hash,
  // but never the verifier.
  expect(authSession.start).toHaveBeenLastCalledWith({
    flow: 'login',
    state: expect.stringMatching(/^[\w-]{32}$/),
    codeChallenge: expect.stringMatching(/^[\w-]{43}$/),
    uiLocale: 'ru',
    promptLogin: true,
  })
  await expect.poll(() => phone.kept.size).toBe(1)
  expect((await openApplication()).isAuthenticated).toBe(true)

  localStorage.clear() // as iOS does when the phone's storage is full
  // The mark is gone, but the earlier start proves that this is no new installation. The tokens
  // are kept, and found by their key.
  phone.hasStartedBefore = true
  expect((await openApplication()).isAuthenticated).toBe(true)
})

test('a deleted application’s tokens are removed later if the iPhone refuses it at first', async () => {
  playIPhone()
  phone.kept.set('palvano.auth.tokens', JSON.stringify(issueTokens('u2')))
  // `clear` runs before the tokens are read, so each attempt fails there and the foreign tokens
  // are never returned.
  const clear = vi.spyOn(secureStorage, 'clear').mockRejectedValue(new Error('error'))
  vi.spyOn(console, 'warn').mockReturnValue()
  const open = () => openSecureTokens(secureStorage, async () => false)
  vi.useFakeTimers({ toFake: ['setTimeout'] })
  const opening = open()
  // Twenty failures have 19 pauses of 500 milliseconds between them, 9.5 seconds in all, so the
  // first opening has given up by then.
  await vi.advanceTimersByTimeAsync(10_000)
  vi.useRealTimers()
  await opening
  clear.mockRestore()
  // Giving up left no mark, so the second opening still takes this for a new installation and
  // clears the tokens.
  expect([(await open()).read(''), phone.kept.size]).toEqual([null, 0])
})

test('a locked phone hides the session and does not end it', async () => {
  await (await openApplication()).login()
  // The tokens must be written before the phone is locked, or there would be nothing to hide.
  await expect.poll(() => phone.kept.size).toBe(1)
  phone.isLocked = true
  // Attempts come about every 500 milliseconds: those at 0 and 500 fail, and the one at 1000 finds
  // the phone unlocked.
  setTimeout(() => (phone.isLocked = false), 700)
  const page = await openApplication()
  expect(page.isAuthenticated).toBe(true)

  phone.isLocked = true // renewed tokens can't be written until the phone is unlocked
  vi.spyOn(console, 'warn').mockReturnValue()
  await page.refreshToken()
  phone.isLocked = false
  await expect.poll(() => [...phone.kept.values()].join()).toContain(page.accessToken)
})

test.each<[string, () => Promise<Response>]>([
  ['was lost', () => Promise.reject(new TypeError('Failed to fetch'))],
  [
    'broke off',
    async () => {
      const cut = new TypeError('network error')
      // Here the headers arrive with status 200 and only reading the body fails, so the error
      // comes from `response.json()` and not from `fetch`.
      return new Response(new ReadableStream({ start: (body) => body.error(cut) }))
    },
  ],
])('a refresh whose answer %s costs a new sign-in, and not the session', async (_, lose) => {
  const page = await openApplication()
  await page.login()
  vi.spyOn(console, 'warn').mockReturnValue()
  const answer = server.onRefresh
  server.onRefresh = lose
  await page.refreshToken()
  // The server now refuses the old refresh token. Because the answer before was lost, this means
  // used-up tokens and not an ended session.
  server.onRefresh = () => Response.json({ error: 'invalid_grant' }, { status: 400 })
  window.dispatchEvent(new Event('online'))
  await expect.poll(() => page.authMode).toBe('online') // with the stored access token
  // True although no tokens were renewed: the person stays signed in, but offline.
  expect(await page.refreshToken()).toBe(true)
  expect(page).toMatchObject({ authMode: 'offline', needsSignIn: true, isSessionExpired: false })

  const next = await openApplication()
  await next.refreshToken()
  expect(next).toMatchObject({ authMode: 'offline', needsSignIn: true })
  // The lost request and the refused one. The restarted page remembers that its tokens are used up
  // and sends no third.
  expect(server.refreshed).toHaveLength(2)
  server.onRefresh = answer
  // A new sign-in brings tokens that aren't marked as used up, so refreshing works again.
  await next.login()
  expect(next).toMatchObject({ authMode: 'online', needsSignIn: false })
  expect(await next.refreshToken()).toBe(true)
  expect(next.authMode).toBe('online')
})

test('only a refusal ends the session, and no hidden frame is asked', async () => {
  const page = await openApplication()
  await page.login()
  vi.spyOn(console, 'warn').mockReturnValue()
  // Status 503 says nothing about the refresh token, so the request throws instead of counting as
  // a refusal, however often it is repeated.
  server.onRefresh = () => new Response(null, { status: 503 })
  for (let attempt = 0; attempt < 4; attempt += 1) expect(await page.refreshToken()).toBe(true)
  const next = await openApplication()
  expect(next.isAuthenticated).toBe(true)

  // No answer was lost this time, so the same 400 as in the test above does end the session.
  server.onRefresh = () => Response.json({ error: 'invalid_grant' }, { status: 400 })
  expect(await next.refreshToken()).toBe(false)
  expect(next.isSessionExpired).toBe(true)
  // A refusal leads to a silent sign-in, but `ShellAdapter.init` answers false to `onLoad` without
  // creating a frame.
  expect(document.querySelector('iframe')).toBeNull()
  await expect.poll(() => phone.kept.size).toBe(0)
})
