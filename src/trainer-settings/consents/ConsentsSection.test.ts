/*
 * Checks which state and buttons the section shows for a consent, and what happens while one is
 * being given. The fake service reads `consents` and `grant` anew for each request. Both are reset
 * before every test, and a test that needs other answers sets them before it calls `show`.
 */
import { VueQueryPlugin } from '@tanstack/vue-query'
import { createPinia } from 'pinia'
import { beforeEach, expect, test, vi } from 'vitest'
import { render } from 'vitest-browser-vue'
import { page } from 'vitest/browser'

import { createAppQueryClient } from '@/core/queryClient'
import type { ConsentRecord } from '@/domain/consent'
import { startFakeService } from '@/testing/fakeService'

import ConsentsSection from './ConsentsSection.vue'

/**
 * Given under version 1.0 while 2.0 is in force, so it still holds but should be renewed.
 */
const GIVEN: ConsentRecord = {
  consentType: 'general_pd',
  isGranted: true,
  grantedPolicyVersion: '1.0',
  currentPolicyVersion: '2.0',
  requiresReconsent: true,
  grantedAt: '2025-03-04T12:00:00Z',
}
const MISSING: ConsentRecord = {
  ...GIVEN,
  consentType: 'health_data',
  isGranted: false,
  requiresReconsent: false,
  grantedAt: null,
}
const ENTRY = { version: '2.0', textHash: 'hash' }

let consents: ConsentRecord[] | undefined
let grant: () => unknown

beforeEach(async () => {
  consents = [GIVEN, MISSING]
  grant = () => ({})
  await startFakeService(({ url }) => {
    if (url.endsWith('consent-policy')) return { trainerGeneral: ENTRY, trainerHealthData: ENTRY }
    return url.endsWith('grant') ? grant() : consents
  })
  // Vitest runs the returned function after each test.
  return () => vi.unstubAllGlobals()
})

/**
 * A new query client for each rendering keeps cached answers from passing between tests.
 */
const show = () =>
  render(ConsentsSection, {
    global: { plugins: [createPinia(), [VueQueryPlugin, { queryClient: createAppQueryClient() }]] },
  })

const rows = page.getByRole('listitem')
/**
 * Reads the buttons at once without waiting, so a test first has to wait until the row is shown.
 */
const readButtons = (row: number) =>
  rows
    .nth(row)
    .getByRole('button')
    .elements()
    .map(({ textContent }) => textContent?.trim())

// The outdated consent is not granted, yet it needs renewal and can still be revoked; the missing
// one can only be given.
test.each<[string, Partial<ConsentRecord>, string, string[]]>([
  ['renewed', GIVEN, 'Дано 4 мар. 2025 г. · версия 1.0', ['Обновить', 'Отозвать']],
  ['current', { ...GIVEN, requiresReconsent: false }, 'версия 1.0', ['Отозвать']],
  ['outdated', { ...GIVEN, isGranted: false }, '(новая версия 2.0)', ['Обновить', 'Отозвать']],
  ['missing', MISSING, 'Не дано', ['Дать согласие']],
])('what can be done with a consent that is %s', async (_, consent, state, buttons) => {
  // A single consent makes `rows` match one element, which the assertion on its text needs.
  consents = [{ ...GIVEN, ...consent }]
  await show()
  await expect.element(rows).toHaveTextContent(state)
  expect(readButtons(0)).toEqual(buttons)
})

test('one consent is given at a time, and stays where it was', async () => {
  const answers: ((answer: object) => void)[] = []
  // Leaves each grant unanswered until the test calls its resolver, so that the state in between
  // can be checked.
  grant = () => new Promise((resolve) => answers.push(resolve))
  await show()
  await page.getByRole('button', { name: 'Обновить' }).click()
  await expect.element(page.getByRole('button', { name: 'Дать согласие' })).toBeDisabled()
  // The button may be disabled before the request arrives. Without this wait there might be no
  // resolver yet, and the optional call below would do nothing.
  await vi.waitFor(() => expect(answers).toHaveLength(1))
  answers[0]?.({})
  await expect.element(rows.first()).toHaveTextContent('персональных данных')
  // The service would still list version 1.0, as `consents` was not changed, so the new version
  // has to come from the page's own handling of the grant.
  await expect.element(rows.first()).toHaveTextContent('версия 2.0')
  await expect.element(page.getByRole('button', { name: 'Дать согласие' })).toBeEnabled()
})
