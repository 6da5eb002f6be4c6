/*
 * Drives the notification card and the sign-in and sign-out of a browser page, and checks the
 * outcome both on screen and in the devices that the API lists. `askPeople` and `playVendor`
 * replace the permission question and the vendor's servers; both add init scripts, which take
 * effect on the next page load, so they run before the page is opened. API sessions from `signIn`
 * work beside the page, as another device or to read what the service stored. Faults and outages
 * are ordered through `/_control` before the press that is to meet them.
 */
import type { BrowserContext, Page } from '@playwright/test'

import { findChromium } from '../tools/chromium.mjs'
import { readBody } from './support/answers'
import { expect } from './support/journey'
import { listViolations } from './support/listViolations'
import type { Session } from './support/session'
import { test } from './support/signedIn'
import { signIn as openAs, signOut } from './support/signIn'

const TRAINER = 'trainer@palvano.test'
const DEVICES = 'notifications/push-tokens/me'
const CARD = '/settings?section=notifications'

// All tests in one worker, since another one would start a browser and a service of its own.
test.describe.configure({ mode: 'default' })
// The registrations that `findPushWorkers` counts are service workers, so the context has to let
// them in.
test.use({ serviceWorkers: 'allow', launchOptions: { executablePath: findChromium() } })
test.skip(({ isMobile }) => isMobile, 'the size changes nothing of this')

interface Device {
  id: string
}

const pushSwitch = (page: Page) => page.getByRole('switch', { name: 'Push-уведомления' })
const isOn = (page: Page) => page.getByText('● Подключено')
/**
 * `hasText` matches a part of the text regardless of case, so a piece of the toast's wording is
 * enough.
 */
const toast = (page: Page, text: string) => page.getByRole('listitem').filter({ hasText: text })

declare global {
  interface Window {
    /**
     * Exposed by `askPeople` from the test process, hence the promise. `isInPress` tells whether
     * the page asked while a click was being handled.
     */
    answerPrompt: (isInPress: boolean) => Promise<void>
  }
}

/** Simulates the browser's question for permission, which headless browsers don't show. */
async function askPeople(context: BrowserContext, answer: () => Promise<boolean>): Promise<void> {
  // The body runs in the test process, since only there the context can grant permissions. A
  // refusal grants nothing and simply resolves.
  await context.exposeFunction('answerPrompt', async (isInPress: boolean) => {
    // If the page awaited something between the click and the question, `window.event` would no
    // longer be the click and this would fail.
    expect(isInPress, 'asked in the press itself').toBe(true)
    if (await answer()) await context.grantPermissions(['notifications'])
  })
  await context.addInitScript(() => {
    // The native getter is kept because, once the property is redefined, it is the way left to see
    // what the context was really granted.
    const read = Object.getOwnPropertyDescriptor(Notification, 'permission')?.get
    Object.defineProperty(Notification, 'permission', {
      get() {
        // A grant outweighs an earlier refusal. In the first test the key `refused` is already
        // stored when the context grants the permission, and the next load still reads `granted`.
        if (read?.call(Notification) === 'granted') return 'granted'
        return localStorage.getItem('refused') === null ? 'default' : 'denied'
      },
    })
    Notification.requestPermission = async () => {
      await window.answerPrompt(window.event?.type === 'click')
      // Stored after either answer, as the mere presence of the key counts: without a grant the
      // next read gives `denied`, with one the getter returns before it looks here. It outlives
      // reloads, as a browser's own refusal would.
      localStorage.setItem('refused', '')
      return Notification.permission
    }
  })
}

const listDevices = (person: Session) => readBody<Device[]>(person.get(DEVICES))

test('the switch says what is true: refused, on, removed from elsewhere, off for good', async ({
  page,
  context,
  request,
  signIn,
}) => {
  await askPeople(context, async () => false)
  await openAs(page, TRAINER)
  await page.goto(CARD)
  await expect(page.getByText('Выключено')).toBeVisible()
  await pushSwitch(page).click()
  await expect(toast(page, 'Разрешите уведомления в настройках браузера')).toBeVisible()
  await expect(page.getByText('Уведомления запрещены в настройках браузера')).toBeVisible()
  await expect(pushSwitch(page)).toBeDisabled()
  // Acts as a change in the browser's settings. Nobody presses the switch afterwards, so the
  // reload alone must lead to the connected state.
  await context.grantPermissions(['notifications'])
  await page.reload()
  await expect(isOn(page)).toBeVisible()
  await expect(page.getByText(/^WEB · добавлено/)).toBeVisible()
  expect(await listViolations(page)).toEqual([])

  // A second session of the same trainer deletes the devices through the API, so the open page
  // learns nothing of it until it loads again.
  const elsewhere = await signIn('trainer')
  for (const { id } of await listDevices(elsewhere)) {
    await elsewhere.delete(`notifications/push-tokens/${id}`)
  }
  // The first load has to notice the removal. The second shows that the page doesn't register
  // itself again, although the permission is still granted.
  for (const _ of ['it is found out', 'it stays']) {
    await page.reload()
    await expect(page.getByText('Выключено')).toBeVisible()
  }
  await pushSwitch(page).click()
  await expect(toast(page, 'Push-уведомления включены')).toBeVisible()

  // With `times: 1` just the first deletion fails: the switch must stay on after the error, and
  // the second press then goes through.
  const fault = { method: 'DELETE', path: '*/push-tokens/*', status: 503, times: 1 }
  await request.post('/_control/faults', { data: fault })
  await pushSwitch(page).click()
  await expect(toast(page, 'Не удалось изменить настройки уведомлений')).toBeVisible()
  await expect(isOn(page)).toBeVisible()
  await pushSwitch(page).click()
  await expect(toast(page, 'Push-уведомления отключены')).toBeVisible()
  // The permission is still granted, so this reload shows that switching off by hand isn't undone
  // the way the first grant switched the device on.
  await page.reload()
  await expect(page.getByText('Выключено')).toBeVisible()
  expect(await listDevices(elsewhere)).toEqual([])
})

test('the browser’s question may be overlooked, and counts whenever it is answered', async ({
  page,
  context,
}) => {
  // Holds the resolver of each question asked. A question stays open until the test calls its
  // resolver, which is how overlooking it is played.
  const questions: ((isAllowed: boolean) => void)[] = []
  await askPeople(context, () => new Promise((answer) => questions.push(answer)))
  await openAs(page, TRAINER)
  await page.goto(CARD)
  // The second press comes while the first question is still open and must ask again. The count is
  // polled because the call has to travel from the page to the test process.
  for (const count of [1, 2]) {
    await pushSwitch(page).click()
    await expect.poll(() => questions.length).toBe(count)
  }
  for (const answer of questions) answer(true)
  await expect(isOn(page)).toBeVisible()
  // Two presses are answered with yes one right after the other, yet they are announced by a
  // single toast.
  await expect(toast(page, 'Push-уведомления включены')).toHaveCount(1)
})

/**
 * Counts by scope, so a service worker registered for another purpose doesn't enter into it.
 */
const findPushWorkers = (page: Page) =>
  page.evaluate(async () => {
    const workers = await navigator.serviceWorker.getRegistrations()
    return workers.filter(({ scope }) => scope.includes('push-scope')).length
  })

test('whoever signs out without a connection takes their pushes along', async ({
  page,
  context,
  request,
  signIn,
}) => {
  const [client, other] = [await signIn('client'), await signIn('trainer')]
  await context.grantPermissions(['notifications'])
  await openAs(page, 'client@palvano.test')
  // With the permission granted beforehand, signing in is enough to register the device; the
  // switch isn't touched.
  await expect.poll(() => listDevices(client)).toHaveLength(1)
  expect(await findPushWorkers(page)).toBe(1)

  // With both services down the device can't be deleted from the list. What can still be removed
  // is the worker registration in the browser, and that must be gone once the welcome page shows.
  await request.post('/_control/outage', { data: { api: true, identity: true } })
  await page.getByRole('button', { name: 'Выйти из аккаунта' }).click()
  await page.waitForURL(({ pathname }) => pathname === '/welcome')
  expect(await findPushWorkers(page)).toBe(0)
  await request.post('/_control/outage', { data: { api: false, identity: false } })

  await openAs(page, TRAINER)
  await expect.poll(() => listDevices(other)).toHaveLength(1)
  await signOut(page)
  await page.waitForURL(({ pathname }) => pathname === '/welcome')
  // Read once and not polled: with a connection, the device must be off the list by the time the
  // welcome page is reached.
  expect(await listDevices(other)).toEqual([])

  // The entry that the outage left behind. The next sign-in of the same client must replace it:
  // the first poll waits until it is gone, the second until exactly one other device stands in its
  // place.
  const [left] = await listDevices(client)
  await openAs(page, 'client@palvano.test')
  await expect.poll(() => listDevices(client)).not.toContainEqual(left)
  await expect.poll(() => listDevices(client)).toHaveLength(1)
})

const FIREBASE = {
  apiKey: 'key',
  authDomain: 'palvano.test',
  projectId: 'palvano',
  storageBucket: 'palvano',
  messagingSenderId: '1',
  appId: '1:1:web:1',
  vapidKey: 'BNbz',
}

/** Simulates the push vendor's servers and the browser's push service. */
async function playVendor(context: BrowserContext): Promise<void> {
  await context.route('**/config.json', async (route) => {
    // The real answer is fetched and only `firebase` is set in it, so the rest of the app's
    // configuration stays as it is served.
    const config: object = await (await route.fetch()).json()
    await route.fulfill({ json: { ...config, firebase: FIREBASE } })
  })
  await context.route('https://firebaseinstallations.googleapis.com/**', (route) =>
    route.fulfill({
      json: { refreshToken: 'refresh', authToken: { token: 'a.b.c', expiresIn: '604800s' } },
    }),
  )
  // Lives outside the handler so that tokens number the registrations: the first POST gets
  // `vendor-1`, the second `vendor-2`. Other methods get an empty object and don't advance it.
  let count = 0
  await context.route('https://fcmregistrations.googleapis.com/**', (route) =>
    route.fulfill({
      json: route.request().method() === 'POST' ? { token: `vendor-${++count}` } : {},
    }),
  )
  await context.addInitScript(() => {
    // The subscription lies in localStorage, not in a variable, because the init script runs anew
    // on each load and a reload must find the same subscription.
    const KEY = 'subscription'
    const find = () => {
      const endpoint = localStorage.getItem(KEY)
      const unsubscribe = async () => localStorage.removeItem(KEY)
      // Without a stored endpoint the `&&` passes `null` on, which is also what the real
      // `getSubscription` gives when there is none.
      return endpoint && { endpoint, getKey: () => new Uint8Array(16).buffer, unsubscribe }
    }
    Object.assign(PushManager.prototype, {
      getSubscription: async () => find(),
      async subscribe() {
        // A random part in each endpoint makes a new subscription differ from the one that was
        // given up.
        localStorage.setItem(KEY, `https://push.test/${crypto.randomUUID()}`)
        return find()
      },
    })
  })
}

test('with the messaging client, a device that is switched on again has a new address', async ({
  page,
  context,
  request,
  signIn,
}) => {
  const trainer = await signIn('trainer')
  await playVendor(context)
  await context.grantPermissions(['notifications'])
  await openAs(page, TRAINER)
  await page.goto(CARD)
  await expect(isOn(page)).toBeVisible()
  // This load must reuse the registration. One more would put a third token into the log that is
  // compared at the end.
  await page.reload()
  await expect(isOn(page)).toBeVisible()
  await pushSwitch(page).click()
  await expect(toast(page, 'Push-уведомления отключены')).toBeVisible()
  await pushSwitch(page).click()
  await expect(toast(page, 'Push-уведомления включены')).toBeVisible()
  expect(await listDevices(trainer)).toHaveLength(1)

  const path = '/api/v1.0/notifications/push-tokens'
  const log = await request.get('/_control/requests', { params: { path } })
  const registrations: { body: { token: string } }[] = await log.json()
  expect(registrations.map(({ body }) => body.token)).toEqual(['vendor-1', 'vendor-2'])
})
