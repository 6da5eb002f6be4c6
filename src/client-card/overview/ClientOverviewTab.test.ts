/*
 * Renders the overview tab in a browser against a fake service and checks what its cards show.
 * Each test adjusts the shared `answers` before `open` mounts the tab, and may change them again
 * before pressing a button that reloads. `beforeEach` resets both the answers and the log of
 * requests, so tests don't depend on each other's order.
 */
import { VueQueryPlugin } from '@tanstack/vue-query'
import { beforeEach, expect, test } from 'vitest'
import { render } from 'vitest-browser-vue'
import { page } from 'vitest/browser'
import { createMemoryHistory, createRouter } from 'vue-router'

import { anna } from '@/clients/client.fixture'
import { markServerHealthy } from '@/core/connectivity'
import { createAppQueryClient } from '@/core/queryClient'
import type { ProgramStatus } from '@/domain/program'
import { startFakeService } from '@/testing/fakeService'

import ClientOverviewTab from './ClientOverviewTab.vue'

/** The fake service's answers by path. */
let answers: Record<string, unknown>
/**
 * Filled by the fake service with entries such as "GET check-ins?clientId=anna".
 */
let requests: string[]

const refuse = (status: number) => new Response(null, { status })

const program = (id: string, status: ProgramStatus, completionRatePercentage?: number) => ({
  id,
  name: `Программа ${id}`,
  status,
  startDate: '2026-04-01',
  endDate: '2026-04-28',
  completionRatePercentage,
})

beforeEach(async () => {
  // The base case is a client with nothing assigned: the plan and the trend answer 404, and paths
  // not listed here answer with an empty list.
  answers = {
    'clients/anna': anna,
    'nutrition-plans/anna': refuse(404),
    'body-weights/trend': refuse(404),
    notifications: { items: [], totalCount: 0 },
  }
  requests = await startFakeService(({ url }) => {
    // Keeps the path without its query: "check-ins?clientId=anna" after the API prefix becomes
    // "check-ins".
    const [path = ''] = (url.split('/api/v1.0/')[1] ?? '').split('?')
    const answer = answers[path] ?? []
    // A clone leaves the stored response usable when the same path is requested again.
    return answer instanceof Response ? answer.clone() : answer
  })
  markServerHealthy()
})

async function open() {
  // vue-router throws when asked to resolve an unknown route name, so the names that links may use
  // are registered with empty components.
  const names = ['program', 'nutrition', 'checkins', 'progress'].map((tab) => `client-${tab}`)
  const router = createRouter({
    history: createMemoryHistory(),
    routes: [
      ...names.map((name) => ({ path: `/:clientId/${name}`, name, component: {} })),
      { path: '/:clientId/reviews/:checkinId', name: 'checkin-review', component: {} },
    ],
  })
  // Memory history starts at "/", which matches none of these routes, so the client's page is
  // opened before rendering.
  await router.push('/anna/client-program')
  // A new query client for each call keeps cached answers of one test out of the next.
  const queryClient = createAppQueryClient()
  await render(ClientOverviewTab, {
    props: { clientId: 'anna' },
    global: { plugins: [router, [VueQueryPlugin, { queryClient }]] },
  })
}

const text = (words: string | RegExp) => page.getByText(words, { exact: true })
const button = (name: string) => page.getByRole('button', { name })

test.each([
  ['the active one', [program('a', 'Completed'), program('b', 'Active')], 'Программа b', false],
  ['else the first', [program('a', 'Completed'), program('b', 'Draft')], 'Программа a', false],
  ['a draft, with a warning', [program('a', 'Draft')], 'Программа a', true],
])('of several programs it shows %s', async (_, programs, name, isDraft) => {
  // With the details refused, the name can only come from the list, and their failure must not
  // hide it.
  Object.assign(answers, { programs, 'programs/a': refuse(500), 'programs/b': refuse(500) })
  await open()
  await expect.element(text(name)).toBeVisible()
  // `elements()` looks once without waiting, so the name awaited above has to be on screen before
  // a missing warning proves anything.
  const warnings = text('Программа в черновике — клиент её не видит').elements()
  expect(warnings).toHaveLength(isDraft ? 1 : 0)
})

test('progress is counted from the plan once it is there', async () => {
  answers.programs = [program('a', 'Active', 37.5)]
  // While the details fail, the percentage falls back to the list's own 37.5.
  answers['programs/a'] = refuse(500)
  await open()
  await expect.element(text('37.5%')).toBeVisible()
  // 4 weeks of 3 training days are 12 planned sessions; 13 completed ones give 108%, so the figure
  // isn't capped at 100.
  answers['programs/a'] = {
    duration: { weeks: 4 },
    completionRate: { completedDays: 13 },
    trainingDays: [{}, {}, {}],
  }
  await button('Повторить').click()
  await expect.element(text('108%')).toBeVisible()
})

test('a program that is gone leads to the one that took its place', async () => {
  answers.programs = [program('a', 'Active')]
  // A 404 for the details means the program is gone, unlike the 500 used elsewhere, which is a
  // failure that can be retried.
  answers['programs/a'] = refuse(404)
  await open()
  await expect.element(text('Программа больше недоступна')).toBeVisible()
  expect(text('Программа a').elements()).toEqual([])
  // The reloaded list names another program, so the details of `b` are requested instead of those
  // of `a`.
  answers.programs = [program('b', 'Active')]
  answers['programs/b'] = refuse(500)
  await button('Обновить список').click()
  await expect.element(text('Программа b')).toBeVisible()
})

test('cards without anything to show say so, and one failure leaves the others alone', async () => {
  answers['check-ins'] = refuse(500)
  await open()
  for (const words of [
    'Нет назначенной программы',
    'План питания не назначен',
    'Не удалось загрузить чек-ины',
    'Нет данных о весе',
    'Нет недавних событий',
  ]) {
    await expect.element(text(words)).toBeVisible()
  }
  // Emptied in place, because the fake service keeps adding to this same array. The last check
  // then sees only what the retry button requested: the check-ins and none of the other cards'
  // data.
  requests.length = 0
  const status = 'Submitted'
  answers['check-ins'] = [{ id: 'x', dueDate: '2026-04-20', status }]
  await button('Повторить').click()
  await expect.element(text('Отправлен')).toBeVisible()
  await expect
    .element(page.getByRole('link', { name: 'Провести ревью' }))
    .toHaveAttribute('href', '/anna/reviews/x')
  expect(requests).toEqual(['GET check-ins?clientId=anna'])
})

test('the weight is the latest one, whatever the order of the list', async () => {
  // Twelve weighings from 10 to 21 April, each 0.5 lighter than the one before: the last is 70.04
  // - 5.5 = 64.54, shown as 64.5. The chart's name begins at 12 April with 69.04, so it covers the
  // latest ten.
  const weighings = Array.from({ length: 12 }, (_, index) => {
    const recordedDate = `2026-04-${10 + index}`
    const createdOnUtc = `${recordedDate}T05:00:00Z`
    return { id: recordedDate, weight: 70.04 - index / 2, recordedDate, createdOnUtc }
  })
  // The list is served newest first. The trend's rate has no sign, so the minus in "-0.5" comes
  // from `losing`, and 0.46 is rounded to 0.5.
  Object.assign(answers, {
    'body-weights': weighings.toReversed(),
    'body-weights/trend': { direction: 'losing', kgPerWeek: 0.46 },
  })
  await open()
  await expect.element(text('64.5 кг')).toBeVisible()
  await expect.element(text('-0.5 кг/нед')).toBeVisible()
  await expect
    .element(page.getByRole('img', { name: /^График веса/ }))
    .toHaveAccessibleName(/: 12 апр 69.кг, 21 апр 64\.5.кг$/)
})
