/*
 * Checks which message the banner shows for a demo status and the flags kept in local storage, and
 * that accepting the offer is remembered. The fake service holds the status in `demo`: a POST
 * turns it to `Seeding`, and later readings return that, so the banner can follow its own request.
 */
import { beforeEach, expect, test, vi } from 'vitest'
import { page } from 'vitest/browser'

import { markServerHealthy } from '@/core/connectivity'
import type { DemoSeed } from '@/domain/demo'
import { startFakeService } from '@/testing/fakeService'

import { openPage } from './dashboard.fixture'
import DemoClientWelcomeBanner from './DemoClientWelcomeBanner.vue'

let demo: DemoSeed

beforeEach(async () => {
  localStorage.clear()
  markServerHealthy()
  await startFakeService(({ method }) => {
    if (method === 'POST') demo = { status: 'Seeding', clientId: null }
    return demo
  })
  return () => vi.unstubAllGlobals()
})

/**
 * Hides the outcome of a demo that was made or failed, but not the offer to create one, which has
 * its own flag below.
 */
const SEEN = 'palvano:demo-banner:seen'
const ANSWERED = 'palvano:demo-banner-existing:seen'
const OFFER = 'Попробуйте демо-клиента'
const NOTHING = ''

test.each([
  ['Ready', [], 'Мы создали демо-клиента'],
  ['Ready', [SEEN], NOTHING],
  ['Seeding', [], 'Готовим ваш демо-кабинет… Обычно занимает до 30 секунд.'],
  ['Failed', [], 'Не удалось создать демо-клиента автоматически.'],
  ['Failed', [SEEN], NOTHING],
  ['Absent', [SEEN], OFFER],
  ['Absent', [ANSWERED], NOTHING],
] as const)('%s, after %j: "%s"', async (status, flags, words) => {
  for (const flag of flags) localStorage.setItem(flag, 'true')
  demo = { status, clientId: 'demo' }
  const { container, queryClient } = await openPage(DemoClientWelcomeBanner)
  // Without this wait, a row that expects no banner could pass before the answer is there.
  await vi.waitFor(() => expect(queryClient.isFetching()).toBe(0))
  await vi.waitFor(() => expect(container.querySelector('h2, p')?.textContent ?? '').toBe(words))
})

test('an accepted offer makes way for the history that is being written, and does not return', async () => {
  demo = { status: 'Absent', clientId: null }
  await openPage(DemoClientWelcomeBanner)
  await page.getByRole('button', { name: 'Создать сейчас' }).click()
  await expect.element(page.getByText(/^Готовим ваш демо-кабинет/)).toBeVisible()
  expect(localStorage.getItem(ANSWERED)).toBe('true')
})
