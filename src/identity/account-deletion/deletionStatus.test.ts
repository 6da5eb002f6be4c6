/*
 * Tests the status page and the confirmation page through a router with in-memory history, against
 * a fake service that answers from `stage` and `failure`. Timeouts are faked, so polling intervals
 * are measured by moving the clock instead of waiting. `requests` and `authorizations` record what
 * the pages ask and with which token. Receipts pass through the real store, which keeps them in
 * the `localStorage` that `beforeEach` clears.
 */
import { createPinia } from 'pinia'
import { beforeEach, expect, test, vi } from 'vitest'
import { render } from 'vitest-browser-vue'
import { page } from 'vitest/browser'
import { createMemoryHistory, createRouter, RouterView } from 'vue-router'

import { setIdentitySource } from '@/core/http'
import type { DeletionStage } from '@/domain/accountDeletion'
import { startFakeService } from '@/testing/fakeService'

import { useAuthStore } from '../authStore'
import AccountDeletionConfirmedPage from './AccountDeletionConfirmedPage.vue'
import AccountDeletionStatusPage from './AccountDeletionStatusPage.vue'
import { accountDeletionReceiptStore } from './receiptStore'

const SECOND = 1000
const STATUS = '/account-deletion/status'

let stage: DeletionStage
/** The HTTP status of the next answers, or null for success. */
let failure: number | null
let requests: string[]
let authorizations: (string | null)[]

const describe = () => ({ status: stage, canRetry: stage === 'Failed' })

beforeEach(async () => {
  localStorage.clear()
  stage = 'Requested'
  failure = null
  authorizations = []
  requests = await startFakeService(({ url, headers }) => {
    authorizations.push(headers.get('Authorization'))
    // Checked before the path, so a failure also hits `/recover`, on which the tests of refused
    // recoveries rely.
    if (failure !== null) return new Response(null, { status: failure })
    if (url.endsWith('/recover')) return { ...describe(), statusToken: 'found' }
    return describe()
  })
  // Fakes just the two timeout functions that the polling uses; dates and intervals stay real.
  vi.useFakeTimers({ toFake: ['setTimeout', 'clearTimeout'] })
  return () => {
    vi.useRealTimers()
    vi.unstubAllGlobals()
  }
})

/**
 * Builds a new pinia and router on each call, so a second call acts like a reload: what is left is
 * in `localStorage`.
 */
async function open(path: string) {
  const pinia = createPinia()
  const auth = useAuthStore(pinia)
  setIdentitySource(() => auth)
  const router = createRouter({
    history: createMemoryHistory(),
    routes: [
      { path: '/account-deletion/confirmed', component: AccountDeletionConfirmedPage },
      { path: STATUS, component: AccountDeletionStatusPage },
      { path: '/support', component: { render: () => '' } },
    ],
  })
  await router.push(path)
  const screen = await render(RouterView, { global: { plugins: [pinia, router] } })
  return { router, screen }
}

const label = page.getByRole('heading', { level: 2 })
const retry = page.getByRole('button', { name: 'Повторить' })

/** Resolves to the seconds until the page asks again. */
async function measureWait(): Promise<number> {
  const before = requests.length
  let waited = 0
  // Moves in steps of 60 seconds, so the result is a multiple of 60. The limit ends the loop at
  // 10,020 when the page has stopped asking, and the test fails on a number instead of hanging.
  while (requests.length === before && waited < 10_000) {
    await vi.advanceTimersByTimeAsync(60 * SECOND)
    waited += 60
  }
  // Lets the handlers of the answer run, so that the next timeout is set before the next
  // measurement starts.
  await vi.advanceTimersByTimeAsync(0)
  return waited
}

test('a link shows the status where nobody has signed in, and asks ever more rarely', async () => {
  // The token is encoded in the link: `a%2Bb` has to reach the service as `a+b`.
  await open(`${STATUS}#t=a%2Bb`)
  await expect.element(label).toHaveTextContent('Заявка принята')
  expect(authorizations).toEqual(['Bearer a+b'])

  expect(await measureWait()).toBe(120)
  failure = 503
  // This wait was still set by the last success. The request at its end is the first to fail, so
  // the doubling shows from the next wait on: 240, 480, then 960.
  expect(await measureWait()).toBe(120)
  expect([await measureWait(), await measureWait()]).toEqual([240, 480])
  await expect.element(label).toHaveTextContent('Заявка принята')
  failure = null
  stage = 'Completed'
  expect(await measureWait()).toBe(960)
  await expect.element(label).toHaveTextContent('Аккаунт удалён')
  expect(page.getByText('до 24').query()).toBeNull()
  // A completed deletion sets no further timeout.
  expect(vi.getTimerCount()).toBe(0)
})

test('leaving the page ends the questions', async () => {
  const { router } = await open(`${STATUS}#t=code`)
  await expect.element(label).toBeVisible()
  await router.push('/support')
  expect(vi.getTimerCount()).toBe(0)
})

test('another link in the same tab shows its own status', async () => {
  const { router } = await open(STATUS)
  await expect.element(page.getByText('Откройте ссылку с кодом')).toBeVisible()
  expect(requests).toEqual([])
  // The path stays the same and just the hash changes, so the page must take up the new token
  // without a change of route.
  await router.push(`${STATUS}#t=code`)
  await expect.element(label).toBeVisible()
})

test('a failed deletion waits for the user, who waits for the service', async () => {
  stage = 'Failed'
  await open(`${STATUS}#t=code`)
  // The first answer started the cool-down, during which the button is disabled.
  await expect.element(retry).toBeDisabled()
  // Well past the cool-down of 120 seconds, yet no second request follows, as a failed deletion is
  // not polled.
  await vi.advanceTimersByTimeAsync(300 * SECOND)
  expect(requests).toEqual(['GET account-deletions/status'])
  stage = 'Purging'
  await retry.click()
  await expect.element(label).toHaveTextContent('Удаляем данные')
  expect(requests.at(-1)).toBe('POST account-deletions/retry')
})

test('a code that the service does not know is not asked for again', async () => {
  failure = 401
  await open(`${STATUS}#t=code`)
  await expect.element(page.getByText('Код недействителен')).toBeVisible()
  expect(vi.getTimerCount()).toBe(0)
})

test('a code that never arrived is recovered with the secret of this device', async () => {
  // A prepared receipt has the secret but no status token, just as after a lost answer.
  await accountDeletionReceiptStore.prepare('anna')
  await open(STATUS)
  await expect.element(label).toBeVisible()
  // The recovery goes out without an access token, and the status is then asked for with the
  // recovered one.
  expect(authorizations).toEqual([null, 'Bearer found'])
  expect((await accountDeletionReceiptStore.read())?.statusToken).toBe('found')
})

test.each([
  [429, 'Слишком много попыток восстановления'],
  [500, 'Не удалось восстановить код'],
])('a recovery refused with %i is explained', async (status, text) => {
  failure = status
  await accountDeletionReceiptStore.prepare('anna')
  await open(STATUS)
  await expect.element(page.getByText(text)).toBeVisible()
})

test('the confirmation gives code and link, also after a reload, and leads on when there was a request before', async () => {
  await accountDeletionReceiptStore.prepare('anna')
  await accountDeletionReceiptStore.saveReceipt({ statusToken: 'a+b', completesWithinHours: 12 })
  localStorage.setItem('draft:anna', '{}')
  const first = await open('/account-deletion/confirmed')
  await vi.waitFor(() => expect(localStorage.getItem('draft:anna')).toBeNull())
  // Otherwise both screens would be in the document and the locators would match twice.
  await first.screen.unmount()
  const { screen } = await open('/account-deletion/confirmed')
  await expect.element(page.getByText('до 12 ч')).toBeVisible()
  const link = page.getByLabelText('Ссылка для проверки статуса')
  await expect.element(link).toHaveValue(`${location.origin}${STATUS}#t=a%2Bb`)
  // Without access to the clipboard, the page asks the person to select the text instead.
  vi.spyOn(navigator.clipboard, 'writeText').mockRejectedValue(new Error('refused'))
  await page.getByRole('button', { name: 'Скопировать код' }).click()
  await expect.element(page.getByText('Выделите текст')).toBeVisible()
  await screen.unmount()

  // Merged into the stored receipt, so the token `a+b` stays and the status page can ask at once.
  await accountDeletionReceiptStore.saveReceipt({ existingRequest: true })
  const { router } = await open('/account-deletion/confirmed')
  await vi.waitFor(() => expect(router.currentRoute.value.path).toBe(STATUS))
  await expect.element(label).toHaveTextContent('Заявка принята')
})
