/*
 * Renders the self-training page against a fake service whose answers are kept by path. Each test
 * replaces the answers it cares about before calling `open`, since the page starts loading when it
 * is rendered. The tests cover a draft program, the list of past programs, and failures of single
 * requests, which must not disable the rest of the page.
 */
import { VueQueryPlugin } from '@tanstack/vue-query'
import { createPinia } from 'pinia'
import { beforeEach, expect, test, vi } from 'vitest'
import { render } from 'vitest-browser-vue'
import { page } from 'vitest/browser'
import { createMemoryHistory, createRouter } from 'vue-router'

import { createAppQueryClient } from '@/core/queryClient'
import { startFakeService } from '@/testing/fakeService'

import SelfTrainingPage from './SelfTrainingPage.vue'

/**
 * A day without exercises. Its id is also its visible name, so tests can find its button by that.
 */
const day = (id: string, order: number) => ({
  id,
  name: id,
  order,
  dayOfWeek: null,
  timesPerWeek: 2,
  exercises: [],
})
/**
 * The days are listed against their `order`, so a page that doesn't sort them shows "Низ" first.
 * The dates lie in the past, which puts the program in its last week.
 */
const PROGRAM = {
  id: 'own',
  name: 'Своя сила',
  status: 'Active',
  split: 'Upper/Lower',
  duration: { startDate: '2020-01-01', endDate: '2020-01-28', weeks: 4 },
  trainingDays: [day('Низ', 2), day('Верх', 1)],
}
const past = (index: number) => ({
  id: `past ${index}`,
  name: `Прошлая ${index}`,
  status: 'Completed',
  startDate: '2019-01-01',
  endDate: '2019-02-01',
  completionRatePercentage: 80,
})

/** The fake service's answers by path. */
let answers: Record<string, unknown>

beforeEach(async () => {
  answers = {
    'my-training': PROGRAM,
    'my-training/own': PROGRAM,
    'my-training/history': [PROGRAM, past(1)],
    'my-training/workout-results/day-results': [],
    templates: { items: [], totalCount: 0 },
  }
  // The path without its prefix selects the answer.
  await startFakeService(({ url }) => {
    const answer = answers[new URL(url).pathname.replace('/api/v1.0/', '')]
    // The body of a `Response` can be read once, so a repeated request needs its own copy.
    return answer instanceof Response ? answer.clone() : answer
  })
  return () => vi.unstubAllGlobals()
})

async function open() {
  // The page links to these routes by name, and the router throws on an unknown name. They
  // redirect home because their pages don't matter here.
  const names = ['self-progress', 'self-program-editor', 'self-workout']
  const router = createRouter({
    history: createMemoryHistory(),
    routes: [
      { path: '/self-training', component: SelfTrainingPage },
      { path: '/', component: { render: () => 'Главная' } },
      ...names.map((name) => ({ path: `/${name}/:programId?/:dayId?`, name, redirect: '/' })),
    ],
  })
  await router.push('/self-training')
  const queryClient = createAppQueryClient()
  await render(SelfTrainingPage, {
    global: { plugins: [createPinia(), router, [VueQueryPlugin, { queryClient }]] },
  })
  return { router, queryClient }
}

const button = (name: string | RegExp) => page.getByRole('button', { name })

test('a draft has to be activated before anything of it can be trained', async () => {
  // The program is served under two paths, and both have to tell the same status.
  answers['my-training'] = answers['my-training/own'] = { ...PROGRAM, status: 'Draft' }
  await open()
  await expect.element(button('Активировать')).toBeVisible()
  await expect.element(button(/^Верх/)).toBeDisabled()
  // `query` looks once without waiting, which is enough here because the checks above have already
  // waited for the page.
  expect(button(/^Результаты|Завершить/).query()).toBeNull()
})

test('the past is told in five programs', async () => {
  // The running program is in the history as well but takes none of the five places: "Прошлая 5"
  // is still shown and "Прошлая 6" is not.
  answers['my-training/history'] = [PROGRAM, ...[1, 2, 3, 4, 5, 6, 7].map(past)]
  await open()
  await expect.element(page.getByText('Неделя 4/4')).toBeVisible()
  await expect.element(page.getByRole('listitem').first()).toHaveTextContent('Верх')
  await button('История программ').click()
  await expect.element(page.getByText('Прошлая 5')).toBeVisible()
  expect(page.getByText('Прошлая 6').query()).toBeNull()
})

// One request fails at a time. A failed history shows its own message, failed day results leave
// the program's name in place, and in both cases a day can still be started.
test.each([
  ['my-training/history', 'Не удалось загрузить историю программ'],
  ['my-training/workout-results/day-results', 'Своя сила'],
])('a failure of %s takes nothing else away', async (path, text) => {
  answers[path] = new Response(null, { status: 500 })
  await open()
  await expect.element(page.getByText(text)).toBeVisible()
  await expect.element(button(/^Верх/)).toBeEnabled()
})

test('a program that can’t be had is no missing one', async () => {
  answers['my-training'] = new Response(null, { status: 500 })
  await open()
  await expect.element(page.getByText('Не удалось загрузить мою программу')).toBeVisible()
  // Offering to choose a program would tell the trainer that there is none, though the request
  // merely failed.
  expect(button('Выбрать программу').query()).toBeNull()
})
