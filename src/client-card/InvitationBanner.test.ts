/*
 * Renders the invitation banner beside the app's toaster and plays through creating, resending,
 * copying and sharing a link. The fake service holds one invitation: GET returns it, and a request
 * with another method replaces it with the pending one, so the banner can show a working link
 * after an action. The list of requests tells which action was sent.
 */
import { VueQueryPlugin } from '@tanstack/vue-query'
import { beforeEach, expect, test, vi } from 'vitest'
import { render } from 'vitest-browser-vue'
import { page } from 'vitest/browser'

import { setErrorToaster } from '@/core/errorToast'
import { createAppQueryClient } from '@/core/queryClient'
import { provideNativeShare, type NativeShare } from '@/runtime/share'
import { startFakeService } from '@/testing/fakeService'
import AppToaster from '@/ui/AppToaster.vue'

import InvitationBanner from './InvitationBanner.vue'

let requests: string[]
let latest: unknown

beforeEach(async () => {
  requests = await startFakeService(({ method }) => {
    // Undefined stands for a client without an invitation and is answered with an empty 204.
    if (method === 'GET') return latest ?? new Response(null, { status: 204 })
    latest = pending
    return new Response(null, { status: 204 })
  })
  // Vitest runs a function returned from beforeEach as cleanup after the test, which also removes
  // the Capacitor stub.
  return () => vi.unstubAllGlobals()
})

/**
 * The far expiry date keeps this link valid whenever the tests run.
 */
const pending = {
  id: 'link',
  code: 'Tz7wRb2dLx9H',
  statusId: 1,
  expiryDate: '2099-01-01T00:00:00Z',
}

async function open(invitation: unknown) {
  latest = invitation
  const queryClient = createAppQueryClient()
  await render(AppToaster, { props: { position: 'top-left' } })
  await render(InvitationBanner, {
    props: { clientId: 'anna' },
    global: { plugins: [[VueQueryPlugin, { queryClient }]] },
  })
}

const button = (name: string) => page.getByRole('button', { name })
const link = page.getByText(`${location.origin}/invite/Tz7wRb2dLx9H`)

// Each row holds a name, the invitation, the state shown, the button that leads on and the request
// it must send.
test.each([
  [
    'no invitation',
    undefined,
    'Не создана',
    'Создать ссылку',
    'POST invitations/client/anna/ensure',
  ],
  [
    'an accepted one',
    { ...pending, statusId: 2 },
    'Использована',
    'Создать новую ссылку',
    'POST invitations/client/anna/ensure',
  ],
  [
    'one past its date',
    { ...pending, expiryDate: '2026-01-01T00:00:00Z' },
    'Истекло',
    'Отправить повторно',
    'POST invitations/link/resend',
  ],
])(
  '%s is shown as such, and leads to a link that works',
  async (_, invitation, state, action, request) => {
    await open(invitation)
    await expect.element(page.getByText(state, { exact: true })).toBeVisible()
    await button(action).click()
    await expect.element(page.getByText('Ожидает', { exact: true })).toBeVisible()
    await expect.element(link).toBeVisible()
    expect(button(action).elements()).toEqual([])
    // The list has the GET requests too, so only the presence of this one is checked.
    expect(requests).toContain(request)
  },
)

test('a link counts as copied once it is', async () => {
  await open(pending)
  const write = vi.spyOn(navigator.clipboard, 'writeText')
  // Fails the first attempt only; the button must then keep its name instead of claiming success.
  write.mockRejectedValueOnce(new DOMException('denied', 'NotAllowedError'))
  await button('Копировать').click()
  await expect.element(page.getByText('Не удалось скопировать ссылку')).toBeVisible()
  await expect.element(button('Копировать')).toBeVisible()

  write.mockResolvedValueOnce()
  await button('Копировать').click()
  await expect.element(button('Скопировано')).toBeVisible()
  await expect.element(page.getByText('Ссылка скопирована')).toBeVisible()
  // The confirmation is temporary: the button gets its old name back without another click.
  await expect.element(button('Копировать')).toBeVisible()
  expect(button('Поделиться').elements()).toEqual([])
})

test('in a native shell the link goes to the sheet of the device', async () => {
  vi.stubGlobal('Capacitor', { isNativePlatform: () => true })
  // Holds the reject function of the sheet opened last, so the test decides when and how the sheet
  // closes.
  let close = (_error: Error): void => undefined
  const shareUrl = vi.fn<NativeShare['shareUrl']>(
    () => new Promise((_, reject) => (close = reject)),
  )
  const shareFile = vi.fn<NativeShare['shareFile']>()
  provideNativeShare({ shareUrl, shareFile, exportFile: shareFile })
  const toasts: string[] = []
  setErrorToaster((text) => toasts.push(text))
  await open(pending)
  // The second click comes while the sheet is still open and must not open another.
  await button('Поделиться').dblClick()
  expect(shareUrl).toHaveBeenCalledExactlyOnceWith({
    title: 'Приглашение в Palvano',
    text: 'Присоединяйся ко мне в Palvano',
    url: expect.stringMatching(/^https:.*\/invite\/Tz7wRb2dLx9H$/),
  })
  // Cancelling is the user's choice and brings no message. It also ends the first share, so the
  // next click can open a new sheet.
  close(new Error('Share canceled'))
  await button('Поделиться').click()
  close(new Error('Nothing to share with'))
  // Two sheets were closed with an error, but only the real failure may leave a toast.
  await expect.poll(() => toasts).toEqual(['Не удалось поделиться ссылкой'])
})
