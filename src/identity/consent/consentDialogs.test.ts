/*
 * Mounts the trainer's and the client's consent dialogs in a browser and drives them as a user
 * would. Requests are answered by `answer`, whose behaviour depends on module variables that
 * `beforeEach` resets. A test sets these variables, calls `open`, and then checks the page, the
 * recorded grants or the toasts. Accepted grants are added to `consents`, so a later reading
 * returns them, as a real service would.
 */
import { VueQueryPlugin } from '@tanstack/vue-query'
import { beforeEach, expect, test, vi } from 'vitest'
import { render } from 'vitest-browser-vue'
import { page, userEvent } from 'vitest/browser'
import type { Component } from 'vue'
import { createMemoryHistory, createRouter } from 'vue-router'

import { setErrorToaster } from '@/core/errorToast'
import { createAppQueryClient } from '@/core/queryClient'
import type { ConsentGrant, ConsentRecord, ConsentType } from '@/domain/consent'
import { signInAsTrainer, type Answer } from '@/testing/fakeSession'
import { useDialogArbitration } from '@/ui/dialogArbitration'

import ClientConsentModal from './ClientConsentModal.vue'
import { setConsentDocumentLoader } from './consentDocument'
import { needsClientConsent } from './queries'
import TrainerConsentModal from './TrainerConsentModal.vue'

/**
 * The hash contains the entry's name, so an expected grant shows which entry it was built from:
 * `entry('clientGeneral')` gives 'hash of clientGeneral'.
 */
const entry = (name: string) => ({ version: '1.1', textHash: `hash of ${name}` })
const POLICY = {
  trainerGeneral: entry('trainerGeneral'),
  trainerHealthData: entry('trainerHealthData'),
  clientGeneral: entry('clientGeneral'),
  clientHealthData: entry('clientHealthData'),
}

let canDeleteAccount: boolean
let consents: Partial<ConsentRecord>[]
let canBeRead: boolean
/**
 * Null lets readings be answered. A number makes them fail as if the network were down, and counts
 * them.
 */
let lostReadings: number | null
let refusedGrants: string[]
let grants: ConsentGrant[]
let toasts: string[]

const given = (...types: ConsentType[]) =>
  types.map((consentType) => ({ consentType, isGranted: true }))

function saveGrant(grant: ConsentGrant): Response {
  // Recorded before the refusal is decided, so `grants` lists attempts, including refused ones,
  // while `consents` holds what was saved.
  grants.push(grant)
  if (refusedGrants.includes(grant.consentType)) return new Response(null, { status: 500 })
  consents = [...consents, ...given(grant.consentType)]
  return new Response(null, { status: 204 })
}

function answer(path: string, body: unknown): ReturnType<Answer> {
  if (path === 'public/consent-policy') return Response.json(POLICY)
  if (path === 'account-deletions/availability') {
    return Response.json({ enabled: canDeleteAccount, completesWithinHours: 24 })
  }
  if (path === 'my/dashboard') return Response.json({ trainerName: 'Илья Громов' })
  if (path.endsWith('/me/consents')) {
    if (lostReadings !== null) {
      lostReadings += 1
      // A rejected fetch stands for a lost connection, in contrast to the status 500 below, which
      // is an answer from the service.
      return Promise.reject(new TypeError('Failed to fetch'))
    }
    return canBeRead ? Response.json(consents) : new Response(null, { status: 500 })
  }
  return path.endsWith('/me/consents/grant') ? saveGrant(body as ConsentGrant) : undefined
}

beforeEach(() => {
  canDeleteAccount = false
  consents = []
  canBeRead = true
  lostReadings = null
  refusedGrants = []
  grants = []
  toasts = []
  setErrorToaster((text) => toasts.push(text))
  // Vitest runs the returned function after each test.
  return () => vi.unstubAllGlobals()
})

async function open(dialog: Component, path: string) {
  const { auth, pinia } = await signInAsTrainer(answer)
  // The mock leaves the session in place, so a test can click the sign-out button and go on using
  // the dialog.
  const logout = vi.spyOn(auth, 'logout').mockResolvedValue()
  // A new client for each test keeps cached consents from reaching the next one.
  const queryClient = createAppQueryClient()
  const router = createRouter({
    history: createMemoryHistory(),
    routes: [{ path: '/:page(.*)*', component: { render: () => 'Страница' } }],
  })
  // The route is settled before rendering, because whether a dialog shows can depend on the page.
  await router.push(path)
  await render(dialog, {
    global: { plugins: [pinia, router, [VueQueryPlugin, { queryClient }]] },
  })
  return { router, logout }
}

/**
 * Locators look up the element at each use, so they can be made before anything is rendered.
 */
const dialog = page.getByRole('dialog', { name: 'Согласие на обработку данных', exact: true })
const consent = page.getByRole('button', { name: 'Даю согласие' })

test('a trainer can leave the dialog by consenting or signing out only', async () => {
  const { logout } = await open(TrainerConsentModal, '/')
  await expect.element(dialog).toBeVisible()
  expect(useDialogArbitration().legalConsentOpen.value).toBe(true)

  await userEvent.keyboard('{Escape}')
  // Clicks near the corner of the page, outside the dialog; `force` skips the check that nothing
  // covers the target.
  await userEvent.click(document.documentElement, { position: { x: 5, y: 5 }, force: true })
  await expect.element(dialog).toBeVisible()
  expect(page.getByRole('button', { name: 'Закрыть' }).query()).toBeNull()
  await page.getByRole('button', { name: 'Выйти' }).click()
  expect(logout).toHaveBeenCalledOnce()

  await consent.click()
  await expect.element(dialog).not.toBeInTheDocument()
  expect(grants).toEqual([
    {
      consentType: 'general_pd',
      policyVersion: '1.1',
      consentTextHash: 'hash of trainerGeneral',
    },
  ])
  expect(useDialogArbitration().legalConsentOpen.value).toBe(false)
})

test('a trainer may delete the account without consenting', async () => {
  canDeleteAccount = true
  const { router } = await open(TrainerConsentModal, '/settings?section=profile')
  await page.getByRole('link', { name: 'Удалить аккаунт' }).click()
  await expect.element(dialog).not.toBeInTheDocument()
  expect(router.currentRoute.value.fullPath).toBe('/settings?section=account')
  // No consent was given, so it was the account page alone that hid the dialog, and leaving that
  // page brings it back.
  await router.push('/clients')
  await expect.element(dialog).toBeVisible()
})

test('the client’s dialog stays until both consents are saved', async () => {
  // The general consent is accepted and the health one refused, so the first click saves half of
  // what is needed.
  refusedGrants = ['health_data']
  await open(ClientConsentModal, '/c')
  await consent.click()
  await vi.waitFor(() =>
    expect(toasts).toEqual(['Не удалось сохранить согласие. Попробуйте ещё раз.']),
  )
  await expect.element(dialog).toBeVisible()

  refusedGrants = []
  await consent.click()
  await expect.element(dialog).not.toBeInTheDocument()
  // Both attempts send both consents: the second click repeats the general one although it was
  // saved the first time.
  expect(grants.map(({ consentTextHash }) => consentTextHash)).toEqual([
    'hash of clientGeneral',
    'hash of clientHealthData',
    'hash of clientGeneral',
    'hash of clientHealthData',
  ])
})

test('a client reads the full text, and closing it leaves the question open', async () => {
  const lines = [
    '## 4. СОГЛАСИЕ КЛИЕНТА НА ОБРАБОТКУ ДАННЫХ О ЗДОРОВЬЕ',
    '### Полный текст согласия',
    '> Мой тренер — [имя тренера]',
  ]
  const load = vi.fn(() => Promise.resolve(lines.join('\n')))
  // Only the first load fails, so the retry button has to appear and its click gets the text. The
  // placeholder in that text is then filled with the trainer's name from `my/dashboard`.
  load.mockRejectedValueOnce(new Error('Документа нет')) // network failures are retried
  setConsentDocumentLoader(load)
  await open(ClientConsentModal, '/c')
  await page.getByRole('button', { name: /данные о здоровье/ }).click()
  await page.getByRole('button', { name: 'Повторить' }).click()
  await expect.element(page.getByText('Мой тренер — Илья Громов')).toBeVisible()
  // Escape closes the full text but not the consent dialog beneath it.
  await userEvent.keyboard('{Escape}')
  await expect.element(page.getByText('Мой тренер')).not.toBeInTheDocument()
  await expect.element(dialog).toBeVisible()
})

test('a client may delete the account without consenting, where accounts can be deleted', async () => {
  canDeleteAccount = true
  const { router } = await open(ClientConsentModal, '/c')
  await page.getByRole('link', { name: 'Удалить аккаунт' }).click()
  await expect.element(dialog).not.toBeInTheDocument()
  expect(router.currentRoute.value.path).toBe('/c/profile')
})

test('the account pages are no way round the question otherwise', async () => {
  // Account deletion is unavailable by default here, so the page that hides the dialog in the test
  // above does not hide it now.
  await open(ClientConsentModal, '/c/profile')
  await expect.element(dialog).toBeVisible()
  expect(page.getByRole('link', { name: 'Удалить аккаунт' }).query()).toBeNull()
})

test.each<[string, Component, ConsentType[]]>([
  ['trainer', TrainerConsentModal, ['general_pd']],
  ['client', ClientConsentModal, ['general_pd', 'health_data']],
])('a %s who consents elsewhere is not asked any longer', async (_, modal, types) => {
  await open(modal, '/')
  await expect.element(dialog).toBeVisible()
  consents = given(...types)
  // Makes TanStack Query read stale data again, as on a return to the tab. It listens on the
  // window, so the event must bubble up from the document.
  document.dispatchEvent(new Event('visibilitychange', { bubbles: true }))
  await expect.element(dialog).not.toBeInTheDocument()
  // Proves that the new reading closed the dialog, not a grant sent by it.
  expect(grants).toEqual([])
})

test('consents that can not be read count as missing until they can be', async () => {
  canBeRead = false
  // The consent exists from the start, so the dialog can appear only because the reading fails.
  consents = given('general_pd')
  await open(TrainerConsentModal, '/')
  await expect.element(dialog, { timeout: 3000 }).toBeVisible()
  canBeRead = true
  // Nothing in the test prompts another reading: the dialog must go away by itself once one
  // succeeds.
  await expect.element(dialog, { timeout: 5000 }).not.toBeInTheDocument()
})

test('nobody is asked for a consent because the connection is bad', async () => {
  lostReadings = 0
  await open(TrainerConsentModal, '/')
  // With two readings for each try, a fifth means that a third try has begun. Checking for the
  // dialog earlier could pass merely because nothing had failed yet.
  await expect.poll(() => lostReadings, { timeout: 10_000 }).toBeGreaterThan(4) // two for each try
  expect(dialog.query()).toBeNull()
})

// A missing health record and a refused one differ: `general_pd` alone gives false, but adding
// `health_data` with `isGranted: false` gives true. For the general consent, missing and refused
// both give true.
test.each<[Partial<ConsentRecord>[], boolean]>([
  [[], true],
  [given('general_pd'), false],
  [[{ consentType: 'general_pd', isGranted: false }], true],
  [[...given('general_pd'), { consentType: 'health_data', isGranted: false }], true],
  [given('general_pd', 'health_data'), false],
])('a client with %j is asked: %s', (consents, isNeeded) => {
  expect(needsClientConsent(consents as ConsentRecord[])).toBe(isNeeded)
})
