/*
 * Renders the whole profile page in a browser against a fake service, with a signed-in client in
 * the store. Each test first adjusts the flags or single entries of `answers`, then calls `open`
 * and checks what the page shows. The answers are functions that run per request, so a test can
 * also change them while the page is open, as the retry test does. The block, a failed load and a
 * degraded server are the cases in which parts of the page must disappear or stay.
 */
import { VueQueryPlugin } from '@tanstack/vue-query'
import { createPinia } from 'pinia'
import { beforeEach, expect, test, vi } from 'vitest'
import { render } from 'vitest-browser-vue'
import { page } from 'vitest/browser'
import { createMemoryHistory, createRouter } from 'vue-router'

import { markServerDegraded, markServerHealthy } from '@/core/connectivity'
import { createAppQueryClient } from '@/core/queryClient'
import { useAuthStore } from '@/identity/authStore'
import { startFakeService } from '@/testing/fakeService'

import ClientProfilePage from './ClientProfilePage.vue'

/**
 * The photo is inlined as a data URL, so showing it needs no answer from the fake service.
 */
const PHOTO = 'data:image/gif;base64,R0lGODlhAQABAAAAACw='
const PROFILE = { firstName: 'Анна', lastName: 'Белова', email: 'a@palvano.test', avatarUrl: PHOTO }
const TRAINER = { name: 'Марина Соболева', avatarUrl: null, telegramHandle: 'marina' }

let isBlocked: boolean
let canDelete: boolean
let answers: Record<string, () => unknown>
let requests: string[]

beforeEach(async () => {
  isBlocked = false
  canDelete = true
  // Built anew for each test, because some tests replace entries. The flags are read when a
  // request arrives, not here.
  answers = {
    'my/profile': () => PROFILE,
    'my/trainer': () => TRAINER,
    'my/telegram/status': () => ({ isConnected: false }),
    'safety/relationships/c1': () => ({ isBlocked, blockedByMe: isBlocked, blockedByOther: false }),
    'account-deletions/availability': () => ({ enabled: canDelete, completesWithinHours: 24 }),
  }
  // Looks up the part after the version prefix: a URL ending in "/api/v1.0/my/trainer" finds
  // "my/trainer". The HTTP method plays no part, and a path without an entry yields undefined
  // instead of throwing.
  requests = await startFakeService(({ url }) => answers[url.split('/api/v1.0/')[1] ?? '']?.())
  // Vitest runs a function returned from beforeEach as the cleanup after the test.
  return () => vi.unstubAllGlobals()
})

async function open() {
  // The store is filled before rendering, and the same pinia goes to the page; with another
  // instance the page would find no user.
  const pinia = createPinia()
  const auth = useAuthStore(pinia)
  auth.user = {
    identityId: 'anna',
    email: PROFILE.email,
    firstName: 'Анна',
    lastName: 'Белова',
    businessUserId: 'c1',
    trainerId: null,
    clientId: 'c1',
    userType: 'Client',
    tenantId: 't1',
    permissions: [],
    avatarUrl: null,
  }
  const queryClient = createAppQueryClient()
  // The named route is there for links that go by name; the second route takes every other path.
  const routes = [
    { path: '/c/notifications', name: 'c-notifications', component: { render: () => '' } },
    { path: '/:page(.*)*', component: { render: () => '' } },
  ]
  const router = createRouter({ history: createMemoryHistory(), routes })
  await render(ClientProfilePage, {
    global: { plugins: [pinia, router, [VueQueryPlugin, { queryClient }]] },
  })
}

const button = (name: string) => page.getByRole('button', { name, exact: true })
const trainerCard = page.getByRole('heading', { name: 'Ваш тренер' })
const telegramRow = page.getByRole('button', { name: /^Telegram/ })

test('a client sees themselves, the trainer and the ways out', async () => {
  await open()
  await expect.element(page.getByText('Анна Белова')).toBeVisible()
  await expect.element(trainerCard).toBeVisible()
  await expect.element(page.getByRole('link', { name: 'Написать тренеру' })).toBeVisible()
  await expect.element(telegramRow).toBeVisible()
  await expect.element(button('Изменить фото профиля')).toBeEnabled()
  await expect.element(button('Удалить фото профиля')).toBeVisible()
  await expect.element(button('Удалить аккаунт')).toBeVisible()
})

// Photo, trainer card and messenger row depend on the block, but signing out, deleting the account
// and the notifications must stay within reach.
test('with a block the photo stays as it is and the trainer away, the ways out remain', async () => {
  isBlocked = true
  await open()
  await expect.element(page.getByText('Вы заблокировали обмен')).toBeVisible()
  await expect.element(button('Снять мою блокировку')).toBeVisible()
  await expect.element(button('Изменить фото профиля')).toBeDisabled()
  // `query` looks once and does not wait, so these absences are checked only after the text about
  // the block has appeared.
  expect(button('Удалить фото профиля').query()).toBeNull()
  expect(trainerCard.query()).toBeNull()
  expect(telegramRow.query()).toBeNull()
  // Hiding the card is not enough: the trainer's data must not even be requested.
  expect(requests).not.toContain('GET my/trainer')
  await expect.element(button('Выйти')).toBeVisible()
  await expect.element(button('Удалить аккаунт')).toBeVisible()
  await expect.element(page.getByRole('link', { name: 'Уведомления' })).toBeVisible()
})

// A failed check of the relationship must not be taken for a block.
test('the trainer stays when nobody can tell whether there is a block', async () => {
  answers['safety/relationships/c1'] = () => new Response(null, { status: 500 })
  await open()
  await expect.element(trainerCard).toBeVisible()
  await expect.element(telegramRow).toBeVisible()
})

test('a profile that does not load keeps its message while it is tried again', async () => {
  // Lets the same test show that the button for deleting the account depends on its availability.
  canDelete = false
  answers['my/profile'] = () => new Response(null, { status: 500 })
  await open()
  await expect.element(page.getByText('Не удалось загрузить профиль')).toBeVisible()
  await expect.element(button('Выйти')).toBeVisible()
  expect(button('Удалить аккаунт').query()).toBeNull()
  // Set to the promise's resolve function once the retry request arrives. Until `finish` is
  // called, the answer stays open and the loading state can be observed.
  let finish: (profile: unknown) => void = () => undefined
  answers['my/profile'] = () => new Promise((resolve) => (finish = resolve))
  await button('Повторить').click()
  await expect.element(button('Загружаем…')).toBeDisabled()
  finish(PROFILE)
  await expect.element(page.getByText('Анна Белова')).toBeVisible()
  expect(page.getByText('Не удалось загрузить профиль').query()).toBeNull()
})

test('without a connection the page says so, and comes by itself once there is one', async () => {
  answers['auth/permissions'] = () => new Response(null, { status: 503 })
  // The profile would still be answered normally here, so the failure text comes from the missing
  // connection and not from an error status. The mark must be set before the page opens.
  markServerDegraded()
  await open()
  await expect.element(page.getByText('Не удалось загрузить профиль')).toBeVisible()
  await expect.element(button('Выйти')).toBeVisible()
  // Nobody presses the retry button: the return of the server alone has to bring the profile.
  markServerHealthy()
  await expect.element(page.getByText('Анна Белова')).toBeVisible()
})
