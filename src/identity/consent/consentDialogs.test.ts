import { VueQueryPlugin } from '@tanstack/vue-query'
import { createPinia } from 'pinia'
import { beforeEach, expect, test, vi } from 'vitest'
import { render } from 'vitest-browser-vue'
import { page, userEvent } from 'vitest/browser'
import { h, ref, type Component } from 'vue'
import { createMemoryHistory, createRouter } from 'vue-router'

import { loadAppConfig } from '@/core/config'
import { setErrorToaster } from '@/core/errorToast'
import { setIdentitySource } from '@/core/http'
import { createAppQueryClient } from '@/core/queryClient'
import { useDialogArbitration } from '@/ui/dialogArbitration'

import { useAuthStore } from '../authStore'
import ClientConsentModal from './ClientConsentModal.vue'
import { setConsentDocumentLoader } from './consentDocument'
import { useConsentStore } from './consentStore'
import { needsClientConsent } from './queries'
import TrainerConsentModal from './TrainerConsentModal.vue'

const entry = (name: string) => ({ version: '1.1', textHash: `hash of ${name}` })
const POLICY = {
  trainerGeneral: entry('trainerGeneral'),
  trainerHealthData: entry('trainerHealthData'),
  clientGeneral: entry('clientGeneral'),
  clientHealthData: entry('clientHealthData'),
}

let canDeleteAccount: boolean
let refusedGrants: string[]
let grants: { consentType: string; policyVersion: string; consentTextHash: string }[]
let toasts: string[]

async function answer(input: RequestInfo | URL): Promise<Response> {
  const request = new Request(input)
  const path = new URL(request.url).pathname.replace('/api/v1.0/', '')
  if (path === 'public/consent-policy') return Response.json(POLICY)
  if (path === 'account-deletions/availability') {
    return Response.json({ enabled: canDeleteAccount, completesWithinHours: 24 })
  }
  if (path === 'my/dashboard') return Response.json({ trainerName: 'Илья Громов' })
  if (path.endsWith('/me/consents')) return Response.json([])
  if (!path.endsWith('/me/consents/grant')) return new Response(null, { status: 404 })
  const grant = await request.json()
  grants.push(grant)
  if (refusedGrants.includes(grant.consentType)) {
    return Response.json({ detail: 'База данных недоступна' }, { status: 500 })
  }
  return new Response(null, { status: 204 })
}

beforeEach(async () => {
  canDeleteAccount = false
  refusedGrants = []
  grants = []
  toasts = []
  vi.stubGlobal('fetch', vi.fn(answer))
  setErrorToaster((text) => toasts.push(text))
  await loadAppConfig()
  return () => vi.unstubAllGlobals()
})

async function open(dialog: Component, path: string) {
  const pinia = createPinia()
  const auth = useAuthStore(pinia)
  auth.isInitialized = true
  setIdentitySource(() => auth)
  const logout = vi.spyOn(auth, 'logout').mockResolvedValue()
  const queryClient = createAppQueryClient({
    getOwnerKey: () => auth.requestOwnerKey,
    getDurableScope: () => null,
  })
  const router = createRouter({
    history: createMemoryHistory(),
    routes: [{ path: '/:page(.*)*', component: { render: () => 'Страница' } }],
  })
  await router.push(path)
  await render(dialog, {
    global: { plugins: [pinia, router, [VueQueryPlugin, { queryClient }]] },
  })
  return { router, logout, consents: useConsentStore(pinia) }
}

const clientDialog = () => {
  const isOpen = ref(true)
  return () =>
    h(ClientConsentModal, {
      open: isOpen.value,
      'onUpdate:open': (value: boolean) => (isOpen.value = value),
    })
}

const dialog = page.getByRole('dialog', { name: 'Согласие на обработку данных', exact: true })
const consent = page.getByRole('button', { name: 'Даю согласие' })

test('a trainer can leave the dialog by consenting or signing out only', async () => {
  const { consents, logout } = await open(TrainerConsentModal, '/')
  expect(useDialogArbitration().legalConsentOpen.value).toBe(false)
  await consents.fetchStatus()
  await expect.element(dialog).toBeVisible()
  expect(useDialogArbitration().legalConsentOpen.value).toBe(true)

  await userEvent.keyboard('{Escape}')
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
  const { consents, router } = await open(TrainerConsentModal, '/settings?section=profile')
  await consents.fetchStatus()
  await page.getByRole('link', { name: 'Удалить аккаунт' }).click()
  await expect.element(dialog).not.toBeInTheDocument()
  expect(router.currentRoute.value.fullPath).toBe('/settings?section=account')
  await router.push('/clients')
  await expect.element(dialog).toBeVisible()
})

test('the client’s dialog stays until both consents are saved', async () => {
  refusedGrants = ['health_data']
  await open(clientDialog(), '/c')
  await consent.click()
  await vi.waitFor(() =>
    expect(toasts).toEqual(['Не удалось сохранить согласие. Попробуйте ещё раз.']),
  )
  await expect.element(dialog).toBeVisible()

  refusedGrants = []
  await consent.click()
  await expect.element(dialog).not.toBeInTheDocument()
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
  load.mockRejectedValueOnce(new TypeError('Failed to fetch'))
  setConsentDocumentLoader(load)
  await open(clientDialog(), '/c')
  await page.getByRole('button', { name: /данные о здоровье/ }).click()
  await page.getByRole('button', { name: 'Повторить' }).click()
  await expect.element(page.getByText('Мой тренер — Илья Громов')).toBeVisible()
  await userEvent.keyboard('{Escape}')
  await expect.element(page.getByText('Мой тренер')).not.toBeInTheDocument()
  await expect.element(dialog).toBeVisible()
})

test('a client may delete the account without consenting, where accounts can be deleted', async () => {
  canDeleteAccount = true
  const { router } = await open(clientDialog(), '/c')
  await page.getByRole('link', { name: 'Удалить аккаунт' }).click()
  await expect.element(dialog).not.toBeInTheDocument()
  expect(router.currentRoute.value.path).toBe('/c/profile')
})

test('the account pages are no way round the question otherwise', async () => {
  await open(clientDialog(), '/c/profile')
  await expect.element(dialog).toBeVisible()
  expect(page.getByRole('link', { name: 'Удалить аккаунт' }).query()).toBeNull()
})

test.each([
  { given: [], isNeeded: true },
  { given: [['general_pd', true]], isNeeded: false },
  { given: [['general_pd', false]], isNeeded: true },
  {
    given: [
      ['general_pd', true],
      ['health_data', false],
    ],
    isNeeded: true,
  },
  {
    given: [
      ['general_pd', true],
      ['health_data', true],
    ],
    isNeeded: false,
  },
] as const)('a client with $given is asked: $isNeeded', ({ given, isNeeded }) => {
  const consents = given.map(([consentType, isGranted]) => ({
    consentType,
    isGranted,
    grantedPolicyVersion: '1.1',
    currentPolicyVersion: '1.1',
    requiresReconsent: false,
    grantedAt: null,
  }))
  expect(needsClientConsent(consents)).toBe(isNeeded)
})
