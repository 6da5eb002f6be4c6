/*
 * Runs the account deletion dialog in a browser against a fake service, whose reply each test sets
 * through `answer` before it submits. `open` mounts the component, clicks the button that shows
 * the dialog and hands back a spy on the end of the session, which tells whether a deletion went
 * through. The locators at module level are resolved when they are used, so the same ones still
 * serve after the dialog was closed and opened again.
 */
import { createPinia } from 'pinia'
import { beforeEach, expect, test, vi } from 'vitest'
import { render } from 'vitest-browser-vue'
import { page, userEvent } from 'vitest/browser'
import { createMemoryHistory, createRouter } from 'vue-router'

import { setIdentitySource } from '@/core/http'
import { startFakeService } from '@/testing/fakeService'

import { useAuthStore } from '../authStore'
import type { AccountRole } from './api'
import DeleteAccount from './DeleteAccount.vue'

let answer: () => Response | Promise<Response>
let requests: string[]

beforeEach(async () => {
  localStorage.clear()
  requests = await startFakeService(() => answer())
  // Vitest runs a function returned from `beforeEach` as the cleanup after the test.
  return () => vi.unstubAllGlobals()
})

async function open(role: AccountRole = 'trainer') {
  const pinia = createPinia()
  const auth = useAuthStore(pinia)
  auth.isInitialized = true
  setIdentitySource(() => auth)
  // The mock resolves at once, so no session really ends and the tests look at the call alone.
  const terminate = vi.spyOn(auth, 'terminateForAccountDeletion').mockResolvedValue()
  // The catch-all route matches whatever path the dialog links to.
  const routes = [{ path: '/:page(.*)*', component: { render: () => '' } }]
  const router = createRouter({ history: createMemoryHistory(), routes })
  const availability = { enabled: true, completesWithinHours: 24 }
  await render(DeleteAccount, {
    props: { availability, role },
    global: { plugins: [pinia, router] },
  })
  await page.getByRole('button', { name: 'Удалить аккаунт' }).click()
  return terminate
}

const dialog = page.getByRole('dialog')
const password = dialog.getByLabelText('Пароль', { exact: true })
const word = dialog.getByLabelText('Введите УДАЛИТЬ')
const submit = dialog.getByRole('button', { name: 'Удалить аккаунт' })
const statusLink = dialog.getByRole('link', { name: 'Проверить статус заявки' })

test('only the exact word lets a trainer go on', async () => {
  answer = () => Response.json({ statusToken: 'code' })
  const terminate = await open()
  await password.fill('secret')
  await word.fill('удалить')
  // Lower case does not count as the word, and Enter must not submit while the button is disabled:
  // `requests` stays empty.
  await userEvent.keyboard('{Enter}')
  await expect.element(submit).toBeDisabled()
  expect(requests).toEqual([])
  await word.fill('УДАЛИТЬ')
  await userEvent.keyboard('{Enter}')
  await vi.waitFor(() =>
    expect(terminate).toHaveBeenCalledWith({ redirectPath: '/account-deletion/confirmed' }),
  )
  expect(requests).toEqual(['POST trainers/me/deletion-requests'])
})

// The columns are HTTP status, error code, shown text and whether the status link appears. Status
// 503 comes twice because the error code picks the text. With 404 the outcome stays open, so that
// row alone offers the link.
test.each([
  [401, undefined, 'Неверный пароль', false],
  [429, undefined, 'Слишком много попыток. Попробуйте позже.', false],
  [503, 'Accounts.DeletionDisabled', 'Удаление временно недоступно', false],
  [503, undefined, 'Сервис входа временно недоступен', false],
  [404, undefined, /^Не удалось подтвердить удаление/, true],
])('a failure %i %s reads "%s"', async (status, error_code, text, hasLink) => {
  answer = () => Response.json({ error_code }, { status })
  const terminate = await open('client')
  await password.fill('secret')
  await submit.click()
  await expect.element(dialog.getByRole('alert')).toHaveTextContent(text)
  expect(statusLink.query() !== null).toBe(hasLink)
  expect(terminate).not.toHaveBeenCalled()

  // Closing must drop both the password and the error, or the reopened dialog would still show
  // them.
  await userEvent.keyboard('{Escape}')
  await expect.element(dialog).not.toBeInTheDocument()
  await page.getByRole('button', { name: 'Удалить аккаунт' }).click()
  await expect.element(password).toHaveValue('')
  expect(dialog.getByRole('alert').query()).toBeNull()
})

test('a running request keeps the dialog open', async () => {
  // Takes over the `resolve` of the pending answer, so the request runs until the test calls
  // `finish`.
  let finish: (response: Response) => void = () => undefined
  answer = () => new Promise((resolve) => (finish = resolve))
  await open('client')
  await password.fill('secret')
  await submit.click()
  await expect.element(password).toBeDisabled()
  await userEvent.keyboard('{Escape}')
  await expect.element(dialog).toBeVisible()
  // The refusal ends the request: Escape was ignored until then, and now the field is enabled
  // again and takes the focus.
  finish(new Response(null, { status: 401 }))
  await expect.element(dialog.getByRole('alert')).toBeVisible()
  await expect.element(password).toHaveFocus()
})
