/*
 * Tests the client's messenger row together with the status polling behind it. The fake service
 * reports `isConnected`, which a test flips to play the user finishing in the messenger. Time
 * moves only through `wait`, so the number of status requests can be counted exactly.
 */
import { VueQueryPlugin, type QueryClient } from '@tanstack/vue-query'
import { beforeEach, expect, test, vi } from 'vitest'
import { render } from 'vitest-browser-vue'
import { page } from 'vitest/browser'
import { nextTick } from 'vue'

import { createAppQueryClient } from '@/core/queryClient'
import { queryKeys } from '@/core/queryKeys'
import { startFakeService } from '@/testing/fakeService'

import TelegramRow from '../TelegramRow.vue'

const LINK = 'https://messenger.test/bot?start=1'
const STATUS = 'GET my/telegram/status'

let isConnected: boolean
let canConnect: boolean
let requests: string[]
let queryClient: QueryClient
/**
 * Returning a window tells the code that the browser did open one; null would lead to the toast
 * with its button instead.
 */
const openWindow = vi.fn<typeof window.open>(() => window)

beforeEach(async () => {
  isConnected = false
  canConnect = true
  vi.stubGlobal('open', openWindow)
  requests = await startFakeService(({ url }) => {
    if (url.endsWith('/status')) return { isConnected }
    // Goes on to the last line on purpose: a disconnect needs some answer too, and its body is of
    // no interest.
    if (url.endsWith('/disconnect')) isConnected = false
    return canConnect ? { deepLinkUrl: LINK } : new Response(null, { status: 500 })
  })
  // Only intervals are faked. Timeouts stay real, since the waiting and polling of the tests
  // depend on them.
  vi.useFakeTimers({ toFake: ['setInterval', 'clearInterval'] })
  return () => {
    vi.useRealTimers()
    vi.unstubAllGlobals()
  }
})

async function open() {
  queryClient = createAppQueryClient()
  // Without an entry in the cache there would be no state in which to see the schedules become
  // stale.
  queryClient.setQueryData(queryKeys.my.checkinSchedules(), [])
  const screen = await render(TelegramRow, {
    global: { plugins: [[VueQueryPlugin, { queryClient }]] },
  })
  await page.getByRole('button', { name: 'Telegram Не подключён' }).click()
  await expect.element(connect).toBeVisible()
  // Drops the status request made on opening, so that the counts cover the polling alone.
  requests.length = 0
  return screen
}

const connect = page.getByRole('button', { name: 'Подключить Telegram' })
const disconnect = page.getByRole('button', { name: 'Отключить' })
const countChecks = () => requests.filter((request) => request === STATUS).length

const areSchedulesStale = () =>
  queryClient.getQueryState(queryKeys.my.checkinSchedules())?.isInvalidated

/** Advances the clock check by check, so that each request is answered before the next. */
async function wait(checks: number): Promise<void> {
  for (let check = 0; check < checks; check += 1) {
    // Equals CHECK_INTERVAL, so each round fires one check.
    vi.advanceTimersByTime(3000)
    await nextTick() // the request starts one tick later
    await vi.waitFor(() => expect(queryClient.isFetching()).toBe(0), { interval: 5 })
  }
}

async function pressConnect(): Promise<void> {
  // Compares with the count before the click, as a test may press more than once.
  const before = openWindow.mock.calls.length
  await connect.click()
  await expect.poll(() => openWindow.mock.calls.length).toBe(before + 1)
}

test('the row follows what happens in the messenger, and then stops asking', async () => {
  await open()
  await pressConnect()
  expect(openWindow).toHaveBeenCalledWith(LINK, '_blank')
  await wait(2)
  expect(areSchedulesStale()).toBe(false)
  isConnected = true
  await wait(1)
  await expect.element(page.getByText('Подключён')).toBeVisible()
  expect(areSchedulesStale()).toBe(true)
  await wait(3)
  // Two checks before the connection and the one that found it make three; the three later
  // intervals add none.
  expect(countChecks()).toBe(3)

  await disconnect.click()
  await expect.element(connect).toBeVisible()
})

test('without a connection it gives up after a minute; another press starts anew', async () => {
  await open()
  await pressConnect()
  await wait(15)
  await pressConnect()
  await wait(25)
  // The first press gets 15 checks. The second resets the counter and gets the full 20, so 35 in
  // all; the last five intervals ask nothing.
  expect(countChecks()).toBe(35)
})

test('nothing is asked for after the page was left', async () => {
  const { unmount } = await open()
  await pressConnect()
  await wait(1)
  // Unmounting disposes the scope that owns the interval, and the count stays at one.
  await unmount()
  await wait(2)
  expect(countChecks()).toBe(1)
})

test('a refused connection opens no messenger', async () => {
  canConnect = false
  await open()
  await connect.click()
  await expect.poll(() => requests).toContain('POST my/telegram/connect')
  await expect.element(connect).toBeEnabled()
  await wait(2)
  // The failed request throws before the window is opened and the polling started.
  expect(openWindow).not.toHaveBeenCalled()
  expect(countChecks()).toBe(0)
})
