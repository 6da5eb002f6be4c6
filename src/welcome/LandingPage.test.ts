/*
 * Drives the landing page in a browser with an in-memory router, while the auth store, the
 * identity server and the marketing tracker are mocks. The reactive `auth` object is the shared
 * state: a test sets its flags or its mocked answers, mounts the page with `open`, and then reads
 * the router's path, the recorded calls or the visible text. Session storage survives a second
 * `open` within one test, which is how a return to the page is played. `beforeEach` puts the
 * flags, answers and storages back, since they outlive a single test.
 */
import { beforeEach, describe, expect, test, vi } from 'vitest'
import { render } from 'vitest-browser-vue'
import { reactive } from 'vue'
import { createMemoryHistory, createRouter } from 'vue-router'

import { clearReachable, markServerHealthy } from '@/core/connectivity'
import { markSignedOut } from '@/identity/signedOutMark'

import LandingPage from './LandingPage.vue'
import { NO_ANSWER_TEXT, OFFLINE_TEXT, STUCK_TEXT } from './texts'

/**
 * Must equal `SILENT_SIGN_ON_MARK`, because the tests read the session storage directly.
 */
const SILENT = 'palvano:silent-sso-tried'

/**
 * Reactive because the page watches `isAuthenticated` and leaves as soon as it turns true, even in
 * the middle of a test.
 */
const auth = reactive({
  isAuthenticated: false,
  isInitialized: true,
  isClient: false,
  init: vi.fn<() => Promise<boolean>>(),
  resumeOfflineSession: vi.fn<() => Promise<boolean>>(),
  silentLogin: vi.fn<(path: string) => Promise<void>>(),
  login: vi.fn<(path: string) => Promise<void>>(),
  register: vi.fn<(path: string) => Promise<void>>(),
  prepareWebLoginUrl: vi.fn<(path: string) => Promise<string>>(),
})
const probe = vi.fn<() => Promise<boolean>>()
const track = vi.fn<(name: string) => void>()

// Vitest moves `vi.mock` calls above the imports. The factory therefore touches `auth` only inside
// the returned function, which runs after the constant has been initialised.
vi.mock('@/identity/authStore', () => ({ useAuthStore: () => auth }))
vi.mock('@/identity/identityServer', () => ({
  probeIdentityServer: () => probe(),
  sendAuthPhaseBeacon: () => undefined,
}))
// Only the name is passed on, so an expected call is a list of one item whatever properties the
// page adds.
vi.mock('@/core/marketing', () => ({ trackMarketingEvent: (name: string) => track(name) }))

beforeEach(() => {
  sessionStorage.clear()
  localStorage.clear()
  markServerHealthy()
  Object.assign(auth, { isAuthenticated: false, isInitialized: true, isClient: false })
  auth.resumeOfflineSession.mockResolvedValue(false)
  auth.silentLogin.mockResolvedValue()
  auth.login.mockReturnValue(new Promise(() => undefined)) // the browser is leaving the page
  auth.prepareWebLoginUrl.mockResolvedValue('#prepared')
  probe.mockResolvedValue(true)
  // Vitest runs a function returned from `beforeEach` as cleanup after the test, so a test that
  // fails under fake timers doesn't leave them to the next one.
  return () => void vi.useRealTimers()
})

function goOffline(): void {
  vi.spyOn(navigator, 'onLine', 'get').mockReturnValue(false)
  clearReachable()
}

/**
 * Each call makes its own router. The address is pushed before rendering, so the page finds its
 * query at setup, and the catch-all route lets any destination resolve. `path` is a function
 * because the route changes later.
 */
async function open(address = '/welcome') {
  const router = createRouter({
    history: createMemoryHistory(),
    routes: [
      { path: '/welcome', component: LandingPage },
      { path: '/:page(.*)', component: { render: () => 'Другая страница' } },
    ],
  })
  await router.push(address)
  const screen = await render({ template: '<RouterView />' }, { global: { plugins: [router] } })
  const signIn = screen.getByRole('button', { name: 'Войти', exact: true })
  return { screen, signIn, path: () => router.currentRoute.value.fullPath }
}

describe('without a click', () => {
  test('a visit tries the single sign-on once, and the return from it does not', async () => {
    await open('/welcome?redirect=/clients')
    await vi.waitFor(() => expect(auth.silentLogin).toHaveBeenCalled())
    expect(auth.silentLogin).toHaveBeenCalledWith('/welcome?redirect=%2Fclients')
    // The mark outlasts a silent sign-in that resolves; only a rejected one removes it. The second
    // visit below finds it, takes itself for the return and clears it.
    expect(sessionStorage.getItem(SILENT)).toBe('1')

    await open('/welcome?redirect=/clients')
    await vi.waitFor(() => expect(sessionStorage.getItem(SILENT)).toBeNull())
    expect(auth.silentLogin).toHaveBeenCalledTimes(1)
    expect(track.mock.calls).toEqual([['welcome_opened']])
  })

  test('no click gets lost while the page leaves for it', async () => {
    // With a promise that never settles, the page stays in its leaving state. The restored
    // `pageshow` is then what frees the button, long before the watchdog would.
    auth.silentLogin.mockReturnValue(new Promise(() => undefined))
    const { screen } = await open()
    await vi.waitFor(() => expect(auth.silentLogin).toHaveBeenCalled())
    await expect.element(screen.getByRole('button', { name: 'Открываем…' })).toBeDisabled()
    dispatchEvent(new PageTransitionEvent('pageshow', { persisted: true }))
    await expect.element(screen.getByRole('button', { name: 'Войти', exact: true })).toBeEnabled()
  })

  test('a browser without a session storage would come back for ever: it stays', async () => {
    vi.spyOn(window, 'sessionStorage', 'get').mockImplementation(() => {
      throw new DOMException('closed', 'SecurityError')
    })
    await open()
    // The probe is the step just before the silent sign-in. The 50 ms after it give a wrong
    // redirect time to show up before its absence is asserted.
    await vi.waitFor(() => expect(probe).toHaveBeenCalled())
    await new Promise((resolve) => setTimeout(resolve, 50))
    expect(auth.silentLogin).not.toHaveBeenCalled()
  })

  // A redirect back to the welcome page or to another host falls back to "/". Clients are kept
  // within "/c": "/cookies" merely begins with the same letters, so it leads to "/c" as "/clients"
  // does.
  test.each([
    [false, '/clients?tab=all', '/clients?tab=all'],
    [false, '/welcome?login=direct', '/'],
    [false, '//evil.example', '/'],
    [true, '/clients', '/c'],
    [true, '/c/training', '/c/training'],
    [true, '/cookies', '/c'],
  ])('signed in (client: %s), %s leads to %s', async (isClient, redirect, path) => {
    Object.assign(auth, { isAuthenticated: true, isClient })
    const page = await open(`/welcome?redirect=${encodeURIComponent(redirect)}`)
    await vi.waitFor(() => expect(page.path()).toBe(path))
  })

  test('offline, a stored session opens without a warning', async () => {
    goOffline()
    auth.resumeOfflineSession.mockImplementation(async () => {
      // The delay leaves a moment in which the page is rendered but the session isn't open yet, so
      // the missing warning can be checked before the route changes.
      await new Promise((resolve) => setTimeout(resolve, 50))
      auth.isAuthenticated = true
      return true
    })
    const { screen, path } = await open()
    await expect.element(screen.getByRole('heading', { name: 'Войти в Palvano' })).toBeVisible()
    expect(screen.getByRole('status').query()).toBeNull()
    await vi.waitFor(() => expect(path()).toBe('/'))
  })

  test('without one the page says so and stays usable', async () => {
    // The browser still counts as online here; it is the failed probe that sets the offline text,
    // and no stored session takes over afterwards.
    probe.mockResolvedValue(false)
    const { screen, signIn } = await open()
    await expect.element(screen.getByText(OFFLINE_TEXT)).toBeVisible()
    await expect.element(signIn).toBeEnabled()
    expect(auth.silentLogin).not.toHaveBeenCalled()
  })
})

describe('signing in', () => {
  test('after signing out it takes a click', async () => {
    markSignedOut()
    const { signIn } = await open('/welcome?redirect=/clients')
    await signIn.click()
    // A login by click gets the requested page itself, whereas the silent one gets the welcome
    // address with the page in its query.
    expect(auth.login).toHaveBeenCalledWith('/clients')
    expect(auth.silentLogin).not.toHaveBeenCalled()
  })

  test('a start that fails says what to do next', async () => {
    auth.login.mockRejectedValue(new Error('no answer'))
    const { screen, signIn } = await open()
    await signIn.click()
    await expect.element(screen.getByText(NO_ANSWER_TEXT)).toBeVisible()
    await expect.element(signIn).toBeEnabled()
  })

  test.each([
    ['stays on the page', false],
    ['leaves it', true],
  ])('a navigation that %s', async (_, leaves) => {
    markSignedOut()
    const { screen, signIn } = await open('/welcome?redirect=/clients')
    // The clock is faked before the click, since the click starts the watchdog's timeout. The
    // login promise never settles, so after 12 seconds only a `pagehide` can have stopped the
    // watchdog.
    vi.useFakeTimers({ toFake: ['setTimeout', 'clearTimeout'] })
    await signIn.click()
    if (leaves) window.dispatchEvent(new Event('pagehide'))
    await vi.advanceTimersByTimeAsync(12_000)
    vi.useRealTimers()
    const link = screen.getByRole('link', { name: 'Открыть новый вход' })
    if (leaves) return expect(link.query()).toBeNull()
    await expect.element(screen.getByText(STUCK_TEXT)).toBeVisible()
    await expect.element(link).toHaveAttribute('href', '/welcome?login=direct&redirect=%2Fclients')
  })

  test('only the direct mode prepares a link when the browser brings the page back', async () => {
    const bringBack = () => dispatchEvent(new PageTransitionEvent('pageshow', { persisted: true }))
    markSignedOut()
    const { screen } = await open()
    bringBack()
    expect(auth.prepareWebLoginUrl).not.toHaveBeenCalled()
    // Without this, the first page's own `pageshow` listener would also hear the event of the
    // second half.
    screen.unmount()

    await open('/welcome?login=direct')
    await vi.waitFor(() => expect(auth.prepareWebLoginUrl).toHaveBeenCalledTimes(1))
    // A preparation that is still running swallows further calls. This turn of the microtask queue
    // lets the first one finish, or the count would stay at 1.
    await Promise.resolve()
    bringBack()
    expect(auth.prepareWebLoginUrl).toHaveBeenCalledTimes(2)
  })

  test('a prepared link is renewed instead of followed after five minutes', async () => {
    const { screen } = await open('/welcome?login=direct')
    const link = screen.getByRole('link', { name: 'Войти', exact: true })
    await expect.element(link).toHaveAttribute('href', '#prepared')
    auth.prepareWebLoginUrl.mockResolvedValue('#renewed')
    // Only `Date` is faked, so clicks and polling go on in real time. 300 000 ms is exactly the
    // link's lifetime, and a link counts as expired from that moment on.
    vi.useFakeTimers({ toFake: ['Date'], now: Date.now() + 300_000 })
    await link.click()
    await expect.element(link).toHaveAttribute('href', '#renewed')
    // The hash would be "#prepared" if the click had followed the old address.
    expect(location.hash).toBe('')
    expect(auth.silentLogin).not.toHaveBeenCalled()
  })
})

// Spaces inside a typed code are dropped, and 24 characters are still accepted while 25 are not. A
// code taken from a link may be shorter than 8, and the link decides between "/invite" and
// "/join". The last row has 11 letters, so it is refused for its alphabet, not its length.
test.each([
  [' abcd efgh ', '/invite/abcdefgh'],
  ['Tz7-wRb_dLx9Hmno12345678', '/invite/Tz7-wRb_dLx9Hmno12345678'],
  ['Регистрируйся: https://app.palvano.example/invite/polina', '/invite/polina'],
  ['https://app.palvano.example/join/marina?from=chat', '/join/marina'],
  ['', 'Введите код из приглашения тренера'],
  ['abc', 'Код должен быть 8–24 символа: буквы, цифры, дефис'],
  ['a'.repeat(25), 'Код должен быть 8–24 символа: буквы, цифры, дефис'],
  ['приглашение', 'Код должен быть 8–24 символа: буквы, цифры, дефис'],
])('the invitation code "%s" gives %s', async (code, outcome) => {
  // Keeps the silent sign-in from starting and disabling the buttons meanwhile.
  markSignedOut()
  const { screen, path } = await open()
  await screen.getByLabelText('Код приглашения').fill(code)
  await screen.getByRole('button', { name: 'Открыть приглашение' }).click()
  if (outcome.startsWith('/')) return vi.waitFor(() => expect(path()).toBe(outcome))
  await expect.element(screen.getByText(outcome)).toBeVisible()
})
