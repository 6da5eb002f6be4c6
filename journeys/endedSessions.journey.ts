/*
 * Checks that a device stops showing a person's pushes and rest timer when their session ends, in
 * whichever of several ways, and that pushes work again after the next sign-in. `openSignedIn`
 * sets up the signals, an entry of `ENDINGS` ends the session, and `findSignals` then has to find
 * nothing in the browser. A second session, which talks to the API directly, shows which devices
 * the service has on its list. The application keeps its tokens in local storage, where the tests
 * age or remove them to imitate an expired or lost session.
 */
import type { Page } from '@playwright/test'

import { findChromium } from '../tools/chromium.mjs'
import { readBody } from './support/answers'
import { expect } from './support/journey'
import type { Session } from './support/session'
import { test } from './support/signedIn'
import { signIn as openAs, signInByHand, signOut } from './support/signIn'

// All tests in one worker, since another one would start a browser and a service of its own.
test.describe.configure({ mode: 'default' })
// Push needs both a service worker and the permission to notify.
test.use({
  serviceWorkers: 'allow',
  permissions: ['notifications'],
  launchOptions: { executablePath: findChromium() },
})
test.skip(({ isMobile }) => isMobile, 'the size changes nothing of this')

const CLIENT = 'client@palvano.test'
const TRAINER = 'trainer@palvano.test'
const TOKENS = 'palvano.auth.kcTokens'

const button = (page: Page, name: string) => page.getByRole('button', { name, exact: true })

const listDevices = (person: Session) =>
  readBody<{ id: string }[]>(person.get('notifications/push-tokens/me'))

/** What makes this device show somebody's news, or the end of their rest. */
const findSignals = (page: Page) =>
  page.evaluate(async () => {
    // Up to three things are found: the service worker for pushes, the stored push registration
    // and the stored rest timer. The last two are recognised by their keys in local storage.
    const workers = await navigator.serviceWorker.getRegistrations()
    return [
      ...workers.map(({ scope }) => scope).filter((scope) => scope.includes('push-scope')),
      ...['palvano-push-registration-authz-v2', 'palvano-rest-timer-authz-v2'].filter(
        (key) => localStorage.getItem(key) !== null,
      ),
    ]
  })

/** Repeated, since the page may be leaving for a silent sign-in. */
const expectNoSignals = (page: Page) =>
  expect(async () => expect(await findSignals(page)).toEqual([])).toPass()

/** Ends the browser's session on the identity server, of which the application isn't told. */
async function endSession(page: Page): Promise<void> {
  // Signs out with the stored refresh token but leaves the tokens where they are, so the
  // application still takes itself for signed in. With `no-cors` the answer can't be read, and
  // nothing here needs it.
  await page.evaluate(async (key) => {
    const { keycloakUrl, keycloakRealm } = await (await fetch('/config.json')).json()
    const { refreshToken } = JSON.parse(localStorage.getItem(key) ?? '{}')
    const address = `${keycloakUrl}/realms/${keycloakRealm}/protocol/openid-connect/logout`
    const body = new URLSearchParams({ refresh_token: refreshToken })
    await fetch(address, { method: 'POST', mode: 'no-cors', body })
  }, TOKENS)
  // Without the cookies a silent sign-in can't bring the session back.
  await page.context().clearCookies()
}

/** Closes the application, and opens it after these tokens have expired. */
async function openLater(page: Page, ...expired: ('token' | 'refreshToken')[]): Promise<Page> {
  await page.evaluate(
    ({ key, expired }) => {
      const stored = JSON.parse(localStorage.getItem(key) ?? '{}')
      for (const name of expired) {
        const [head, body = '', signature] = stored[name].split('.')
        // The claims are in base64url, which `atob` doesn't read, so two characters are swapped
        // first. Setting `exp` to `iat` makes a token expire at the moment it was issued. The
        // signature is kept as it was and no longer fits the claims.
        const claims = JSON.parse(atob(body.replaceAll('-', '+').replaceAll('_', '/')))
        const old = btoa(JSON.stringify({ ...claims, exp: claims.iat }))
        stored[name] = [head, old, signature].join('.')
      }
      localStorage.setItem(key, JSON.stringify(stored))
    },
    { key: TOKENS, expired },
  )
  // The new page shares local storage with the old one and so finds the aged tokens. It loads the
  // application only after the old page is closed, so the two don't run side by side.
  const next = await page.context().newPage()
  await page.close()
  await next.goto('/c')
  return next
}

/**
 * The keys are put into the names of the tests. An ending returns a page if the application goes
 * on in a new one, and nothing if it stays in the first.
 */
const ENDINGS: Record<string, (page: Page) => Promise<Page | void>> = {
  async 'was signed out'(page) {
    await button(page, 'Выйти из аккаунта').click()
  },
  async 'has expired while it was open'(page) {
    await endSession(page)
    // Not by the mouse, since a request of the page may have found out already.
    await page.evaluate(() => {
      document.querySelector<HTMLElement>('a[href="/c/nutrition"]')?.click()
    })
    await button(page, 'Обновить страницу').click()
  },
  async 'has expired while it was closed'(page) {
    await endSession(page)
    return openLater(page, 'token')
  },
  async 'has run out while it was closed, on a slow line,'(page) {
    await endSession(page)
    // Delays the first request for a token by five seconds, during which the application can't
    // know whether the session still holds.
    const fault = { method: 'POST', path: '*/token', delayMs: 5000, times: 1 }
    await page.request.post('/_control/faults', { data: fault })
    return openLater(page, 'token', 'refreshToken')
  },
  async 'was ended by another tab'(page) {
    const other = await page.context().newPage()
    await other.goto('/c')
    await button(other, 'Выйти из аккаунта').click()
    // Signing out in the other tab has to reach this one, which then offers to load the page
    // again.
    await button(page, 'Обновить страницу').click()
  },
}

/** With pushes on, and during a rest. */
async function openSignedIn(page: Page): Promise<void> {
  await openAs(page, CLIENT)
  await button(page, 'Начать тренировку').click()
  await button(page, 'Открыть таймер отдыха').last().click()
  await page.getByLabel('Своё время').fill('600')
  await button(page, 'Запустить').click()
  // The timer is folded away and not stopped, so the rest goes on when the page is opened anew.
  await button(page, 'Свернуть таймер').click()
  await page.goto('/c')
}

for (const [name, end] of Object.entries(ENDINGS)) {
  test(`a session that ${name} takes its signals along, and the next one has pushes again`, async ({
    page: first,
    signIn,
  }) => {
    const client = await signIn('client')
    await openSignedIn(first)
    // Repeated, since the device is registered some time after the page has opened.
    await expect.poll(() => listDevices(client)).toHaveLength(1)
    expect(await findSignals(first)).toHaveLength(3)
    const [former] = await listDevices(client)
    const page = (await end(first)) ?? first
    await page.waitForURL(({ pathname }) => pathname === '/welcome')
    await expectNoSignals(page)
    await expect(button(page, 'Войти')).toBeEnabled()

    await client.delete(`notifications/push-tokens/${former?.id}`) // as for all tokens that have ended
    await signInByHand(page, CLIENT)
    // The former entry was deleted above, so this one device has to come from the new sign-in.
    await expect.poll(() => listDevices(client)).toHaveLength(1)
  })
}

test('whoever has pushes off gets none of the person before them either', async ({
  page,
  signIn,
}) => {
  await openAs(page, TRAINER)
  await page.goto('/settings?section=notifications')
  const toggle = page.getByRole('switch', { name: 'Push-уведомления' })
  await expect(toggle).toBeChecked()
  await toggle.click()
  await expect(toggle).not.toBeChecked()
  await signOut(page)
  await page.waitForURL(({ pathname }) => pathname === '/welcome')

  await signInByHand(page, CLIENT)
  // Two and not three, as this client has started no rest.
  await expect.poll(() => findSignals(page)).toHaveLength(2)
  // The client's session disappears without a sign-out, so nothing has tidied up its signals when
  // the trainer signs in.
  await page.evaluate((key) => localStorage.removeItem(key), TOKENS)
  await page.context().clearCookies()
  await openAs(page, TRAINER)
  await expectNoSignals(page)
  // The trainer's choice to have pushes off has to outlast the other person's session, on the
  // service as well as in the browser.
  expect(await listDevices(await signIn('trainer'))).toEqual([])
})
