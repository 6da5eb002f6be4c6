/*
 * Renders the client card in a browser with a memory router, its own query client and a fake
 * service. Requests are answered from a table of paths that a test may change before opening the
 * card or between loads; invalidating the queries then makes the page read the new answers. Most
 * checks wait for the page to settle before they assert that something is absent.
 */
import { VueQueryPlugin } from '@tanstack/vue-query'
import { createPinia, setActivePinia } from 'pinia'
import { beforeEach, expect, test, vi } from 'vitest'
import { render } from 'vitest-browser-vue'
import { page, userEvent } from 'vitest/browser'
import { h } from 'vue'
import { createMemoryHistory, createRouter, RouterView, useRoute } from 'vue-router'

import { anna } from '@/clients/client.fixture'
import { useClientNavigation } from '@/clients/clientNavigation'
import { markServerHealthy } from '@/core/connectivity'
import { createAppQueryClient } from '@/core/queryClient'
import type { Client } from '@/domain/client'
import { startFakeService } from '@/testing/fakeService'

import ClientCardPage from './ClientCardPage.vue'

/** The fake service's answers by path; other paths return an empty list. */
let answers: Record<string, unknown>

/**
 * Fields not named in the difference stay those of anna, even in a client with another id.
 */
const withDifference = (difference: Partial<Client>): Client => ({ ...anna, ...difference })

beforeEach(async () => {
  await page.viewport(1280, 800)
  // Built anew for each test, so changes don't leak. The training summary fails by default, which
  // the test of the figures counts on.
  answers = {
    'clients/anna': anna,
    'workout-results/client-summary/anna': new Response(null, { status: 500 }),
    'clients/boris': withDifference({ id: 'boris', fullName: 'Борис Лис', firstName: 'Борис' }),
  }
  await startFakeService(({ url }) => {
    // The path lies between the API prefix and the query: ".../api/v1.0/check-ins?page=1" gives
    // "check-ins".
    const [path = ''] = (url.split('/api/v1.0/')[1] ?? '').split('?')
    const answer = answers[path]
    // A body can be read only once, so a stored Response is cloned for every request. A promise is
    // passed on as it is, which lets a test hold an answer back.
    return answer instanceof Response ? answer.clone() : (answer ?? [])
  })
  markServerHealthy()
})

async function open(path = '/clients/anna/program', listed: string[] = []) {
  // Stands in for the tabs: the route's name shows which one is open, and the input gives the
  // keyboard test a text field to focus.
  const tab = { setup: () => () => h('div', [String(useRoute().name), h('input')]) }
  const card = {
    path: '/clients/:clientId',
    component: ClientCardPage,
    props: true,
    children: ['overview', 'program', 'signals'].map((name) => ({
      path: name,
      name: `client-${name}`,
      component: tab,
    })),
  }
  // These names lead outside the card. They have to exist, since a link to a route name that the
  // router doesn't know throws an error.
  const others = ['nutrition', 'checkins', 'progress', 'questionnaire', 'history']
  const router = createRouter({
    history: createMemoryHistory(),
    routes: [
      card,
      ...others.map((name) => ({
        path: `/other/:clientId/${name}`,
        name: `client-${name}`,
        component: tab,
      })),
      { path: '/:page(.*)*', component: tab },
    ],
  })
  await router.push(path)
  // Made active so that the client list can be set here, outside a component, in the same Pinia
  // that the page gets as a plugin.
  const pinia = createPinia()
  setActivePinia(pinia)
  useClientNavigation().setClientIds(listed)
  const queryClient = createAppQueryClient()
  await render(RouterView, {
    global: { plugins: [pinia, router, [VueQueryPlugin, { queryClient }]] },
  })
  return { router, queryClient }
}

/**
 * Locators search only when they are used, so they can be made before anything is rendered.
 */
const heading = page.getByRole('heading', { level: 1 })
const text = (words: string | RegExp) => page.getByText(words, { exact: true })

test('a failed load offers another try; only a missing client is not found', async () => {
  answers['clients/anna'] = new Response(null, { status: 500 })
  const { queryClient } = await open()
  await expect.element(text('Не удалось загрузить карточку клиента')).toBeVisible()
  // A 500 says nothing about whether the client exists, so the two messages must not be mixed up.
  expect(text('Клиент не найден').elements()).toEqual([])

  answers['clients/anna'] = anna
  await page.getByRole('button', { name: 'Повторить' }).click()
  await expect.element(heading).toHaveTextContent('Анна Ким')

  // The client is already on the page by now; a 404 on reloading must still replace the card.
  answers['clients/anna'] = new Response(null, { status: 404 })
  await queryClient.invalidateQueries()
  await expect.element(text('Клиент не найден')).toBeVisible()
  await expect
    .element(page.getByRole('link', { name: 'К списку клиентов' }))
    .toHaveAttribute('href', '/clients')
})

test('Alt and the arrows step through the list, but not out of a text or a dialog', async () => {
  const { router } = await open('/clients/anna/program', ['anna', 'boris'])
  await expect.element(text('1/2')).toBeVisible()
  // Anna is first of the two, so there is nobody before her.
  await expect.element(page.getByRole('button', { name: /^Предыдущий клиент/ })).toBeDisabled()

  // Puts the focus into the text field, where Alt and an arrow belong to the text.
  await page.getByRole('textbox').click()
  await userEvent.keyboard('{Alt>}{ArrowRight}{/Alt}')
  await page.getByRole('button', { name: /^Вовлечённость/ }).click()
  await expect.element(page.getByRole('region', { name: 'Вовлечённость клиента' })).toBeVisible()
  await userEvent.keyboard('{Alt>}{ArrowRight}{/Alt}')
  await userEvent.keyboard('{Escape}')
  await expect.element(page.getByRole('dialog')).not.toBeInTheDocument()
  // One check covers both presses: had either of them counted, the path would now be that of
  // Boris.
  expect(router.currentRoute.value.path).toBe('/clients/anna/program')

  await userEvent.keyboard('{Alt>}{ArrowRight}{/Alt}')
  await expect.element(heading).toHaveTextContent('Борис Лис')
  // The step to the next client keeps the open tab, here the program.
  expect(router.currentRoute.value.path).toBe('/clients/boris/program')
  // The answer for Boris changes only fullName and firstName, so the surname in the title is still
  // that of anna, unlike the one in the heading.
  expect(document.title).toBe('Борис Ким · Palvano')
})

test('a client from outside the list has no neighbours', async () => {
  await open('/clients/anna/program', ['boris', 'vera'])
  await expect.element(heading).toBeVisible()
  // elements() looks once without waiting, hence the wait for the heading before it.
  expect(page.getByRole('button', { name: /клиент \(Alt/ }).elements()).toEqual([])
})

// Each row holds a name, the difference from anna, the menu entries in their order and the number
// of separators.
test.each([
  [
    'an invited client',
    { statusId: 1 } as const,
    ['Удалить клиента', 'Пожаловаться или заблокировать'],
    1,
  ],
  [
    'the demo client',
    { isDemo: true },
    ['Поставить на паузу', 'Архивировать', 'Удалить клиента'],
    1,
  ],
])('the menu of %s has %j', async (_, difference, entries, separators) => {
  answers['clients/anna'] = withDifference(difference)
  await open()
  await page.getByRole('button', { name: 'Действия с клиентом' }).click()
  await expect.element(page.getByRole('menu')).toBeVisible()
  expect(
    page
      .getByRole('menuitem')
      .elements()
      .map(({ textContent }) => textContent.trim()),
  ).toEqual(entries)
  expect(page.getByRole('separator').elements()).toHaveLength(separators)
})

/**
 * A figure stands in the element just before its label.
 */
const valueOf = (label: string) =>
  text(label).first().element().previousElementSibling?.textContent?.trim()

test('what can’t be read is neither guessed nor called missing', async () => {
  // A failed request has to read "Н/Д"; "Нет" is for a list of check-ins that did load and is
  // empty.
  answers['body-weights'] = new Response(null, { status: 500 })
  answers['check-ins'] = new Response(null, { status: 500 })
  await open()
  await expect.poll(() => valueOf('Вес, кг')).toBe('Н/Д')
  await expect.poll(() => valueOf('Чек-ин')).toBe('Н/Д')
})

test('a card tells what is being done with the client until that shows', async () => {
  // Replaced at once, because a promise runs its executor synchronously. Until finish is called,
  // the pause request stays unanswered.
  let finish = (_answer: Response): void => undefined
  answers['clients/anna/pause'] = new Promise<Response>((resolve) => (finish = resolve))
  await open()
  const menu = page.getByRole('button', { name: 'Действия с клиентом' })
  const entry = (name: string) => page.getByRole('menuitem', { name })
  await menu.click()
  await entry('Поставить на паузу').click()
  await expect.element(text('Ставим на паузу…')).toBeVisible()
  await menu.click()
  for (const name of ['Поставить на паузу', 'Архивировать', 'Удалить клиента']) {
    await expect.element(entry(name)).toHaveAttribute('aria-disabled', 'true')
  }
  // Changed before the pause request is answered, so that a reload following it already finds the
  // new status.
  answers['clients/anna'] = withDifference({ statusId: 4 })
  finish(new Response(null, { status: 204 }))
  await expect.element(text('На паузе')).toBeVisible()
  // The menu was opened while the request was running and isn't clicked again; its entries must
  // change in place.
  await expect.element(entry('Возобновить')).not.toHaveAttribute('aria-disabled')
})

test('figures come from the latest weighing and the program; without them there are words', async () => {
  // Only Date is faked. The timers stay real, as polling needs them.
  vi.useFakeTimers({ now: new Date('2026-04-16T08:59:00Z'), toFake: ['Date'] })
  const { queryClient } = await open()
  const figures = () => ['Вес, кг', 'Тренировок', 'Чек-ин', 'Дней с нами'].map(valueOf)
  // There are no weighings yet, so 64 comes from the client's own data. "Н/Д" stems from the
  // failed summary and "Нет" from the empty list of check-ins.
  await expect.poll(figures).toEqual(['64', 'Н/Д', 'Нет', '14'])

  // Shared by two weighings, so the time of creation decides: 62.3 from 09:00 wins over 62.9 from
  // 06:00. The weighing of 63.4 was created last but is dated two days earlier, and so it loses.
  const recordedDate = '2026-04-12'
  Object.assign(answers, {
    'clients/anna': withDifference({ startWeight: null }),
    'body-weights': [
      { id: 'c', weight: 62.3, recordedDate, createdOnUtc: '2026-04-12T09:00:00Z' },
      { id: 'b', weight: 62.9, recordedDate, createdOnUtc: '2026-04-12T06:00:00Z' },
      { id: 'a', weight: 63.4, recordedDate: '2026-04-10', createdOnUtc: '2026-04-13T06:00:00Z' },
    ],
    'workout-results/client-summary/anna': { completedDays: 0, expectedDays: 3 },
    'check-ins': [{ id: 'x', dueDate: '2026-04-20' }],
  })
  await queryClient.invalidateQueries()
  await expect.poll(figures).toEqual(['62,3', '0/3', '20 апр.', '14'])
  await expect.element(text('0/3')).toHaveClass('text-error-ink')
  vi.useRealTimers()
})

test('on a phone the current tab is moved into view', async () => {
  await page.viewport(390, 800)
  const { router } = await open('/clients/anna/signals')
  // The whole tab has to lie within the 390 pixels of the viewport.
  const isInView = () => {
    const tab = page.getByRole('link', { name: 'Сигналы' }).element().getBoundingClientRect()
    return tab.left >= 0 && tab.right <= 390
  }
  await expect.poll(isInView).toBe(true)
  await router.push('/clients/anna/overview')
  // Shows that the row of tabs is wider than the screen; otherwise the checks around it would pass
  // without any scrolling.
  await expect.poll(isInView).toBe(false)
  await router.push('/clients/anna/signals')
  await expect.poll(isInView).toBe(true)
})

test('what is known of a client unfolds on a phone until the trainer goes on to the next one', async () => {
  await page.viewport(390, 800)
  answers['clients/anna'] = withDifference({ phone: '+7 900 000-16-99' })
  // Gives Boris a figure to wait for, so the last check runs after his data has arrived.
  answers['workout-results/client-summary/boris'] = { completedDays: 0, expectedDays: 3 }
  const { router } = await open()
  const everything = page.getByRole('button', { name: 'Всё о клиенте' })
  // This label is in the page only while the details are unfolded, so its presence serves as the
  // sign.
  const isUnfolded = () => text('Дней с нами').elements().length === 1
  await expect.element(everything).toHaveAttribute('aria-expanded', 'false')
  expect(isUnfolded()).toBe(false)

  await everything.click()
  await expect.element(page.getByRole('link', { name: '+7 900 000-16-99' })).toBeVisible()
  await router.push('/clients/anna/signals')
  await expect.element(text('client-signals')).toBeVisible()
  // Another tab of the same client leaves the details unfolded; only the change of client folds
  // them.
  expect(isUnfolded()).toBe(true)

  await router.push('/clients/boris/signals')
  await expect.element(heading).toHaveTextContent('Борис Лис')
  await expect.element(text('0/3')).toBeVisible()
  expect(isUnfolded()).toBe(false)
})
