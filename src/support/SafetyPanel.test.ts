/*
 * Mounts the safety panel in a browser page and plays the service behind it, whose state lives in
 * the variables below. `answer` looks first into `failures` and then falls back to a small working
 * service that keeps `blocks` and `reports`. A test opens the panel, clicks through it, and
 * changes `blocks` or `failures` between clicks to play another person, another device or a fault.
 * It then checks the page, what the service received and which toasts appeared. The order matters:
 * a failure set before `open` hits the first reading, one set after it only later requests.
 */
import { VueQueryPlugin } from '@tanstack/vue-query'
import { createPinia } from 'pinia'
import { beforeEach, expect, test, vi } from 'vitest'
import { render } from 'vitest-browser-vue'
import { page } from 'vitest/browser'
import { createMemoryHistory, createRouter } from 'vue-router'

import { setErrorToaster } from '@/core/errorToast'
import { endIdentity } from '@/core/identityChange'
import { createAppQueryClient } from '@/core/queryClient'
import { hasUnsafeWork } from '@/core/unsafeWork'
import { useAuthStore } from '@/identity/authStore'
import { startFakeService } from '@/testing/fakeService'

import SafetyPanel from './SafetyPanel.vue'

let blocks: { mine: boolean; theirs: boolean }
let reports: unknown[]
let toasts: string[]
/** Answers that replace the fake service's own, by method and path. */
let failures: Map<string, Response | Promise<Response>>

async function answer(request: Request): Promise<unknown> {
  // Leaves the path after the API prefix, so that a failure's key reads like `PUT
  // safety/relationships/c1/block`.
  const [, path] = request.url.split('/api/v1.0/')
  const failure = failures.get(`${request.method} ${path}`)
  // A response's body can be read only once, so a clone goes out and the same failure can answer
  // repeated requests. Awaiting it also lets a test hold an answer back with a pending promise.
  if (failure) return (await failure).clone()
  if (path === 'safety/reports') {
    // Reached only without a failure for this path, so `reports` lists accepted reports and no
    // failed attempts.
    reports.push(await request.json())
    return { id: '1007' }
  }
  if (request.method === 'PUT') {
    // The fake service changes only the signed-in person's side; `theirs` is for the tests to set.
    blocks.mine = (await request.json()).blocked
    return new Response(null, { status: 204 })
  }
  // Blocked means blocked by at least one side: with mine false and theirs true, `isBlocked` stays
  // true.
  const { mine, theirs } = blocks
  return { isBlocked: mine || theirs, blockedByMe: mine, blockedByOther: theirs }
}

let requests: string[]

beforeEach(async () => {
  blocks = { mine: false, theirs: false }
  reports = []
  toasts = []
  failures = new Map()
  requests = await startFakeService(answer)
  setErrorToaster((text) => toasts.push(text))
  // Vitest runs a function returned from `beforeEach` after the test, which here takes back the
  // stubbed globals.
  return () => vi.unstubAllGlobals()
})

async function open(clientId?: string, userType: 'Client' | 'Trainer' = 'Client') {
  const pinia = createPinia()
  // Outside a component there is no active store container to find, so it is passed in. The panel
  // gets the same one as a plugin and sees this user.
  const auth = useAuthStore(pinia)
  auth.user = {
    identityId: 'anna',
    email: 'anna@palvano.test',
    firstName: 'Анна',
    lastName: 'Белова',
    businessUserId: null,
    trainerId: null,
    clientId: null,
    userType,
    tenantId: null,
    permissions: [],
    avatarUrl: null,
  }
  const queryClient = createAppQueryClient()
  // Matches every address, so that links in the panel resolve without the application's real
  // routes.
  const routes = [{ path: '/:page(.*)*', component: { render: () => '' } }]
  const router = createRouter({ history: createMemoryHistory(), routes })
  // Keeps each value the panel emits, so that a test can check their order and that none is
  // repeated.
  const drafts: boolean[] = []
  const screen = await render(SafetyPanel, {
    props: { clientId, onDraftActive: (isActive: boolean) => drafts.push(isActive) },
    global: { plugins: [pinia, router, [VueQueryPlugin, { queryClient }]] },
  })
  return { drafts, queryClient, unmount: () => screen.unmount() }
}

/**
 * Locators search the page when they are used, not when they are made, so these can be shared by
 * all tests.
 */
const button = (name: string) => page.getByRole('button', { name, exact: true })
const field = page.getByRole('textbox')
const complaintBox = page.getByRole('checkbox')

test('a request to support without a client needs words and is sent once', async () => {
  const { drafts } = await open()
  await expect.element(field).not.toBeInTheDocument()
  await button('Написать в поддержку').click()
  await expect.element(complaintBox).not.toBeInTheDocument()
  await field.fill('  ')
  await button('Отправить обращение').click()
  await expect.element(field).toHaveFocus()
  await expect.element(field).toHaveAccessibleDescription(/^Опишите, что произошло\./)
  // Nothing at all was requested: there is no client whose block could be read, and blank text is
  // held back before sending.
  expect(requests).toEqual([])

  await field.fill(' Не приходят письма ')
  expect(hasUnsafeWork()).toBe(true)
  await button('Отправить обращение').click()
  await expect.element(page.getByText('Обращение принято поддержкой. Номер: 1007.')).toBeVisible()
  await expect.element(button('Отправить обращение')).not.toBeInTheDocument()
  await expect.element(button('Написать в поддержку')).toHaveFocus()
  expect(reports).toEqual([{ message: 'Не приходят письма', clientId: null, complaint: false }])
  // False before anything is typed, true while there is a draft, and false again once the report
  // is accepted.
  expect(drafts).toEqual([false, true, false])
  expect(hasUnsafeWork()).toBe(false)
})

// `sendLetter` passes a 500 on as it is, but replaces an error that counts as a network failure,
// as 504 does here, with the warning that sending could not be confirmed.
test.each([
  ['refused', 500, /^Не удалось отправить/],
  ['perhaps arrived', 504, /^Не удалось подтвердить отправку\. Текст сохранён/],
])('a report that was %s stays in the field, with one word on it', async (_, status, text) => {
  vi.spyOn(console, 'warn').mockReturnValue()
  const { unmount } = await open('c1')
  failures.set('POST safety/reports', new Response(null, { status }))
  await button('Пожаловаться').click()
  await field.fill('Видео не по теме')
  await button('Отправить обращение').click()
  await expect.element(page.getByRole('alert')).toHaveTextContent(text)
  // The alert beside the field is the one word on it; a toast would say the same twice.
  expect(toasts).toEqual([])
  // The button that opened the form must not close it over unsent text.
  await button('Пожаловаться').click()
  await expect.element(field, { message: 'nothing typed gets out of sight' }).toBeVisible()
  await expect.element(field).toHaveValue('Видео не по теме')

  failures.clear()
  // The form opened as a complaint, so this click clears the box. The field's label changes, and
  // the report goes out with `complaint: false`.
  await complaintBox.click()
  await expect.element(page.getByLabelText('Чем мы можем помочь?')).toBeVisible()
  await button('Отправить обращение').click()
  await expect.element(page.getByText(/Номер: 1007/)).toBeVisible()
  // One entry, although it was sent twice: the first attempt was answered from `failures` before
  // it could be recorded.
  expect(reports).toEqual([{ message: 'Видео не по теме', clientId: 'c1', complaint: false }])

  await button('Пожаловаться').click()
  await field.fill('Ещё')
  // Leaving with text in the field has to withdraw the panel's unsafe work, or it would be
  // reported for a form that no longer exists.
  unmount()
  expect(hasUnsafeWork()).toBe(false)
})

test('the answer to somebody who has left is not shown', async () => {
  await open()
  let arrive = (_answer: Response) => {}
  // The promise calls its function at once, so `arrive` is already the real resolver when the
  // request is sent.
  failures.set('POST safety/reports', new Promise((resolve) => (arrive = resolve)))
  await button('Написать в поддержку').click()
  await field.fill('Не приходят письма')
  await button('Отправить обращение').click()
  // Makes sure that the request is under way before the identity ends; otherwise the test would
  // not cover a late answer.
  await expect.element(page.getByRole('button', { name: 'Отправляем…' })).toBeDisabled()
  endIdentity()
  arrive(Response.json({ id: '1007' }))
  // The button is enabled again only when the answer has been dealt with, so the checks for
  // absence below do not come too early.
  await expect.element(button('Отправить обращение')).toBeEnabled()
  await expect.element(page.getByText(/1007/)).not.toBeInTheDocument()
  expect(toasts).toEqual([])
})

test('either side sets and lifts only its own block', async () => {
  blocks.theirs = true
  const { queryClient } = await open('c1')
  // An entry that has nothing to do with blocks. It shows below that a changed block makes all
  // queries stale, not just the relationship. No component uses it, so no reload clears the mark.
  queryClient.setQueryData(['my', 'dashboard'], {})
  const state = page.getByText('Новые записи и материалы недоступны.')
  await expect.element(state).toHaveTextContent('Обмен с этим пользователем заблокирован.')

  await button('Заблокировать тренера').click()
  await button('Подтвердить').click()
  await expect.element(state).toHaveTextContent('Вы заблокировали обмен с этим пользователем.')
  await expect.element(state).toHaveTextContent('Другой участник тоже установил блокировку.')
  await expect.element(button('Подтвердить')).not.toBeInTheDocument()
  await expect.element(button('Снять мою блокировку')).toHaveFocus()
  await vi.waitFor(() =>
    expect(queryClient.getQueryState(['my', 'dashboard'])?.isInvalidated).toBe(true),
  )

  await button('Снять мою блокировку').click()
  await button('Подтвердить').click()
  // Lifting one's own block leaves the other's: the text falls back to the one for a block set
  // only by the other side.
  await expect.element(state).toHaveTextContent('Обмен с этим пользователем заблокирован.')
  expect(blocks).toEqual({ mine: false, theirs: true })
})

test('a new block holds, even if it can’t be read again', async () => {
  await open('c1')
  await button('Заблокировать тренера').click()
  // Set after the first reading, so that only the one following the change fails. The panel must
  // then show what `useSetBlock` wrote into the cache.
  failures.set('GET safety/relationships/c1', new Response(null, { status: 500 }))
  await button('Подтвердить').click()
  await expect.element(page.getByText(/^Вы заблокировали обмен/)).toBeVisible()
})

test('a block that could not be changed is not shown as changed', async () => {
  await open('c1', 'Trainer')
  failures.set('PUT safety/relationships/c1/block', new Response(null, { status: 500 }))
  await button('Заблокировать клиента').click()
  await button('Подтвердить').click()
  // The toasts are a plain array and not an element, so the check has to be polled.
  await expect
    .poll(() => toasts)
    .toEqual(['Не удалось изменить блокировку. Проверьте соединение и повторите.'])
  // The question stays open, so that the change can be tried again.
  await expect.element(button('Подтвердить')).toBeEnabled()
  // Matches the verb in both texts about a block, one's own and the other's.
  await expect.element(page.getByText(/заблокирова(ли|н)/)).not.toBeInTheDocument()
})

test('a question about a block closes when the block changed without an answer or on another device', async () => {
  const { queryClient } = await open('c1')
  const lostAnswer = Promise.reject(new TypeError('Failed to fetch'))
  // The promise is rejected before any request waits for it. Without this handler it would count
  // as an unhandled rejection and fail the run.
  lostAnswer.catch(() => undefined)
  failures.set('PUT safety/relationships/c1/block', lostAnswer)
  await button('Заблокировать тренера').click()
  // Plays a change that arrived although its answer got lost. The check in `useSetBlock` reads
  // `blockedByMe` as true, just as requested, and takes the change for done.
  blocks.mine = true
  await button('Подтвердить').click()
  await expect.element(button('Снять мою блокировку')).toBeVisible()
  await expect.element(button('Подтвердить')).not.toBeInTheDocument()
  expect(toasts).toEqual([])

  await button('Снять мою блокировку').click()
  await expect.element(button('Подтвердить')).toBeVisible()
  // Lifted on another device: the panel learns of it only from the next reading, and the open
  // question no longer fits.
  blocks.mine = false
  await queryClient.invalidateQueries()
  await expect.element(button('Заблокировать тренера')).toBeVisible()
  await expect.element(button('Подтвердить')).not.toBeInTheDocument()
})

test('a participant out of reach leaves only the way to support, also while asked again', async () => {
  failures.set('GET safety/relationships/c1', new Response(null, { status: 404 }))
  const { queryClient } = await open('c1')
  const lost = page.getByText('Доступ к этому пользователю больше недоступен.')
  await expect.element(lost).toBeVisible()
  const support = page.getByRole('link', { name: 'Написать в поддержку' })
  await expect.element(support).toHaveAttribute('href', '/support')
  await expect.element(button('Пожаловаться')).toBeDisabled()
  // The only button left is the disabled one for a complaint.
  expect(page.getByRole('button').elements()).toHaveLength(1)

  let arrive = (_answer: Response) => {}
  failures.set('GET safety/relationships/c1', new Promise((resolve) => (arrive = resolve)))
  // Not awaited, because the reading cannot end before `arrive` is called.
  void queryClient.refetchQueries()
  // The first reading and this one. Waiting for the second ensures that the next checks see the
  // panel while it is asking.
  await expect.poll(() => requests.length).toBe(2)
  await expect.element(lost).toBeVisible()
  await expect.element(page.getByText('Проверяем блокировку…')).not.toBeInTheDocument()
  // The held request already has its promise and is not affected; readings after it get the
  // ordinary answer.
  failures.clear()
  arrive(Response.json({ isBlocked: false, blockedByMe: false, blockedByOther: false }))
  await expect.element(button('Заблокировать тренера')).toBeEnabled()
  await expect.element(lost).not.toBeInTheDocument()
})

test('a failed check can be repeated', async () => {
  failures.set('GET safety/relationships/c1', new Response(null, { status: 500 }))
  await open('c1')
  await expect.element(page.getByText('Не удалось проверить блокировку')).toBeVisible()
  // Unlike after a 404, a complaint stays possible when merely the check has failed.
  await expect.element(button('Пожаловаться')).toBeEnabled()
  failures.clear()
  await button('Повторить').click()
  await expect.element(button('Заблокировать тренера')).toBeEnabled()
})
