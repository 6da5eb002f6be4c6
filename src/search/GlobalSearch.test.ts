/*
 * Runs the search dialog in a real browser page against a fake service, a memory router and a
 * fresh query client. A test fills `answers` by search text, types into the dialog, and then looks
 * at what is shown, which requests went out or where the router ended up. The dialog is rendered
 * closed, so tests open it with the keyboard shortcut first. `answers`, `requests` and `router`
 * are replaced before each test.
 */
import { VueQueryPlugin } from '@tanstack/vue-query'
import { beforeEach, expect, test, vi } from 'vitest'
import { render } from 'vitest-browser-vue'
import { page, userEvent } from 'vitest/browser'
import { nextTick } from 'vue'
import { createMemoryHistory, createRouter, type Router } from 'vue-router'

import { createAppQueryClient } from '@/core/queryClient'
import type { GlobalSearchAnswer, GlobalSearchItem } from '@/domain/search'
import { startFakeService } from '@/testing/fakeService'
import { useDialogArbitration } from '@/ui/dialogArbitration'

import GlobalSearch from './GlobalSearch.vue'

/**
 * One category with one hit. Its id "x1" is what the expected paths below contain.
 */
const found = (
  title: string,
  category = 'clients',
  meta?: GlobalSearchItem['meta'],
): GlobalSearchAnswer => ({
  categories: [{ category, categoryLabel: 'Найдено', items: [{ id: 'x1', title, meta }] }],
})

let requests: string[]
let router: Router
/** Answers by search text. Other texts find nothing. */
let answers: Map<string, unknown>

beforeEach(async () => {
  answers = new Map()
  // The map is read at the time of a request, so a test can change an answer between two searches.
  // A stored promise holds the answer back until it resolves.
  requests = await startFakeService(
    ({ url }) => answers.get(new URL(url).searchParams.get('q') ?? '') ?? { categories: [] },
  )
  // One catch-all route accepts whatever path a hit leads to, so the tests can compare paths
  // without the real pages.
  const routes = [{ path: '/:page(.*)*', component: { render: () => '' } }]
  router = createRouter({ history: createMemoryHistory(), routes })
  await router.push('/start')
  const queryClient = createAppQueryClient()
  await render(GlobalSearch, { global: { plugins: [router, [VueQueryPlugin, { queryClient }]] } })
  return () => vi.unstubAllGlobals()
})

const field = page.getByPlaceholder('Поиск клиентов, программ, упражнений...')
const hit = (name: string) => page.getByRole('button', { name })
const nothing = page.getByText('Ничего не найдено')
const quickActions = page.getByText('Быстрые действия')

/**
 * Waiting for the focus matters: keys typed earlier would go to the page instead of the field.
 */
async function openAndType(text: string): Promise<void> {
  await userEvent.keyboard('{Control>}k{/Control}')
  await expect.element(field).toHaveFocus()
  await userEvent.keyboard(text)
}

test('the shortcut opens it on either keyboard, and it starts afresh', async () => {
  const press = (init: KeyboardEventInit) =>
    document.dispatchEvent(new KeyboardEvent('keydown', { cancelable: true, ...init }))
  // Neither Shift together with the shortcut nor the bare letter may open the dialog.
  press({ key: 'K', ctrlKey: true, shiftKey: true })
  press({ key: 'k' })
  const { setTourOpen } = useDialogArbitration()
  setTourOpen(true) // during the product tour the search is disabled
  press({ key: 'k', ctrlKey: true })
  setTourOpen(false)
  // Lets Vue render first, so that a dialog opened by mistake would be in the page when its
  // absence is checked.
  await nextTick()
  await expect.element(field).not.toBeInTheDocument()

  // Covers the Command key and the Russian layout, where the key of the Latin "k" types "л".
  for (const init of [
    { key: 'k', metaKey: true },
    { key: 'л', ctrlKey: true },
  ]) {
    // `dispatchEvent` returns false when a listener called `preventDefault`, which keeps the
    // browser's own shortcut from running as well.
    expect(press(init)).toBe(false)
    await expect.element(field).toHaveFocus()
    await expect.element(quickActions).toBeVisible()
    await userEvent.keyboard('йога')
    await expect.element(nothing).toBeVisible()
    await userEvent.keyboard('{Escape}')
  }
  // Opened again during the closing animation.
  press({ key: 'k', ctrlKey: true })
  await expect.element(quickActions).toBeVisible()
  await expect.element(field).toHaveValue('')
  await expect.element(field).toHaveFocus()
})

test('one letter asks nothing, more ask once the typing pauses', async () => {
  answers.set('анна', found('Анна Соколова'))
  await openAndType('а')
  await expect.element(quickActions).not.toBeInTheDocument()
  // Gives a wrongly sent request time to go out. The exact list of requests at the end then shows
  // that "а" was never asked for.
  await new Promise((resolve) => setTimeout(resolve, 400))
  await expect.element(nothing).not.toBeInTheDocument()
  await userEvent.keyboard('нна')
  await expect.element(hit('Анна Соколова')).toBeVisible()
  expect(requests).toEqual([`GET search?q=${encodeURIComponent('анна')}&limit=5`])
})

test('a late answer to an earlier text never shows', async () => {
  // The placeholder is replaced at once, because a promise runs its executor synchronously. The
  // test can then release the first answer when it likes.
  let arrive = (_answer: GlobalSearchAnswer) => {}
  answers.set('ан', new Promise<GlobalSearchAnswer>((resolve) => (arrive = resolve)))
  answers.set('анна', found('Анна Соколова'))
  await openAndType('ан')
  // The first request must be under way before more is typed. Otherwise the pause would swallow
  // "ан" and there would be no late answer to test.
  await expect.poll(() => requests.length).toBe(1)
  await userEvent.keyboard('на')
  await expect.element(hit('Анна Соколова')).toBeVisible()
  arrive(found('Антон Ким'))
  // Leaves time for the late answer to appear, so that the next two checks mean something.
  await new Promise((resolve) => setTimeout(resolve, 50))
  await expect.element(hit('Анна Соколова')).toBeVisible()
  await expect.element(hit('Антон Ким')).not.toBeInTheDocument()
})

test('a search that failed says so and can be repeated', async () => {
  answers.set('жим', new Response(null, { status: 500 }))
  await openAndType('жим')
  await expect.element(page.getByText('Поиск не удался')).toBeVisible()
  await expect.element(nothing).not.toBeInTheDocument()
  answers.set('жим', found('Жим лёжа'))
  // The repeat button is reached from the field with the arrow key, without a mouse.
  await userEvent.keyboard('{ArrowDown}{Enter}')
  await expect.element(hit('Жим лёжа')).toBeVisible()
})

// Covers each known category, with fallbacks where the hit lacks its `meta`. "constructor" is a
// name that plain objects inherit, so it shows that an unknown category leads home even then.
test.each([
  ['clients', undefined, '/clients/x1'],
  ['exercises', undefined, '/exercises'],
  ['programTemplates', undefined, '/programs/x1'],
  ['assignedPrograms', { clientId: 'c7' }, '/clients/c7/program?program=x1'],
  ['assignedPrograms', undefined, '/clients'],
  ['navigation', { route: '/settings?section=profile' }, '/settings?section=profile'],
  ['navigation', undefined, '/settings'],
  ['constructor', undefined, '/'],
])('a hit of "%s" with %j leads to %s', async (category, meta, path) => {
  answers.set('сила', found('Сила', category, meta))
  await openAndType('сила')
  await hit('Сила').click()
  await expect.poll(() => router.currentRoute.value.fullPath).toBe(path)
  await expect.element(field).not.toBeInTheDocument()
})

test('the keyboard alone reaches every entry', async () => {
  answers.set('анна', found('Анна Соколова'))
  // Enter in the empty field must choose nothing, or the dialog would be gone before the arrows
  // reach the second quick action.
  await openAndType('{Enter}{ArrowDown}{ArrowDown}')
  await expect.element(hit('Перейти к программам')).toHaveFocus()
  // Two steps up lead back to the field, so the letters land there. Enter then opens the first hit
  // without an arrow key.
  await userEvent.keyboard('{ArrowUp}{ArrowUp}анна')
  await expect.element(hit('Анна Соколова')).toBeVisible()
  await userEvent.keyboard('{Enter}')
  await expect.poll(() => router.currentRoute.value.fullPath).toBe('/clients/x1')
})
