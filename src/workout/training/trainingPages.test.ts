/*
 * Mounts the client's training, training day and feedback pages with a real router and query
 * client, and checks which messages and figures they show when parts of their data fail to load.
 * The fake service looks up each reply by path in answers, which beforeEach fills with working
 * data and a test then changes. What was asked for is collected in requests, so the tests can also
 * check that a retry repeats only what failed and that feedback is loaded page by page.
 */
import { VueQueryPlugin } from '@tanstack/vue-query'
import { createPinia } from 'pinia'
import { beforeEach, expect, test, vi } from 'vitest'
import { render } from 'vitest-browser-vue'
import { page } from 'vitest/browser'
import type { Component } from 'vue'
import { createMemoryHistory, createRouter } from 'vue-router'

import { formatLocalDate } from '@/core/dates'
import { createAppQueryClient } from '@/core/queryClient'
import { benchPress } from '@/programs/entry.fixture'
import { startFakeService } from '@/testing/fakeService'

import ClientFeedbackPage from './ClientFeedbackPage.vue'
import ClientTrainingDayPage from './ClientTrainingDayPage.vue'
import ClientTrainingPage from './ClientTrainingPage.vue'

const DAY = { id: 'legs', name: 'Ноги', order: 1, dayOfWeek: 1, timesPerWeek: null }
/**
 * Five completed days against four weeks with one training day each fit the 125% that the tests
 * look for. The day has four exercises, which is the 4 in "2/4".
 */
const PROGRAM = {
  id: 'spring',
  name: 'Весна',
  status: 'Active',
  split: 'Upper/Lower',
  createdOnUtc: '2030-01-01',
  duration: { weeks: 4 },
  completionRate: { completedDays: 5 },
  scheduleModeId: 1,
  clientFeedbackModeId: null,
  trainerComments: [],
  trainingDays: [{ ...DAY, exercises: ['1', '2', '3', '4'].map((id) => ({ ...benchPress, id })) }],
}
/**
 * A function, so that each request gets a new Response, whose body can be read only once. The
 * table test also compares by identity with it to find the paths that fail.
 */
const FAILURE = () => new Response(null, { status: 500 })

/** The fake service's answers by path. */
let answers: Record<string, unknown>
/**
 * The fake service keeps adding to this array, so it must be emptied in place and not replaced.
 */
let requests: string[]

beforeEach(async () => {
  answers = {
    'my/program': [PROGRAM],
    'my/program/spring': PROGRAM,
    'my/workout-results/program-days-status': [],
    'my/workout-results/day-results': [],
    'my/trainer': { name: 'Марина', telegramHandle: null },
  }
  // A function among the answers is called with the query parameters; other values are returned as
  // they are. The lookup happens at each request, so a test may change an answer after the page is
  // open.
  requests = await startFakeService((request) => {
    const { pathname, searchParams } = new URL(request.url)
    const answer = answers[pathname.replace('/api/v1.0/', '')]
    return typeof answer === 'function' ? answer(searchParams) : answer
  })
  // Vitest runs a function returned from beforeEach as cleanup after the test.
  return () => vi.unstubAllGlobals()
})

/**
 * The first route supplies the ids from a path such as /spring/legs. The named ones exist so that
 * links to those names resolve; they all lead to the component under test.
 */
async function open(component: Component, path = '/') {
  const names = ['c-training', 'c-training-history', 'c-feedback', 'c-workout']
  const router = createRouter({
    history: createMemoryHistory(),
    routes: [
      { path: '/:programId?/:dayId?', component },
      ...names.map((name) => ({ path: `/${name}/to/:programId?/:dayId?`, name, component })),
    ],
  })
  // Awaited before rendering, so that the page has its route parameters from the start.
  await router.push(path)
  const queryClient = createAppQueryClient()
  await render(component, {
    global: { plugins: [createPinia(), router, [VueQueryPlugin, { queryClient }]] },
  })
  return queryClient
}

/**
 * Cut off before the ending, so that it matches the word in any case or number.
 */
const FAILED = 'Не удалось загрузить тренировк'
const OUTDATED = 'Показаны сохранённые данные — часть сведений обновить не удалось.'
const INCOMPLETE = 'Часть сведений не загрузилась.'
const NO_PROGRAM = 'Нет активной программы'
const NO_DAY = 'Тренировочный день не найден'
const RECORDED = 'Записано 2/4 упр.'
/**
 * The order matters: what is found comes out in this order, so the expected lists in the table
 * must follow it, as in INCOMPLETE before RECORDED.
 */
const TEXTS = [FAILED, OUTDATED, INCOMPLETE, NO_PROGRAM, NO_DAY, '125%', RECORDED]

const STATUS = 'my/workout-results/program-days-status'
const RESULTS = 'my/workout-results/day-results'

/**
 * Dated today. The entry ids are 0, 1 and 2 while the day's exercises are 1 to 4, so only the last
 * two results name an exercise of the day.
 */
const results = ['Completed', 'PartiallyDone', 'Skipped'].map((status, index) => {
  const recordedDate = formatLocalDate(new Date())
  return {
    id: status,
    status,
    exerciseEntryId: `${index}`,
    recordedDate,
    sets: [],
    attachments: [],
  }
})

// Each row gives a title, a page, its path, the answers to change and the full list of texts to be
// shown.
test.each<[string, Component, string, answers: object, shown: string[]]>([
  ['a program', ClientTrainingPage, '/', {}, ['125%']],
  ['no list of programs', ClientTrainingPage, '/', { 'my/program': FAILURE }, [FAILED]],
  ['no running one', ClientTrainingPage, '/', { 'my/program': [] }, [NO_PROGRAM]],
  ['no program', ClientTrainingPage, '/', { 'my/program/spring': FAILURE }, [FAILED]],
  ['no dates', ClientTrainingPage, '/', { [STATUS]: FAILURE }, [INCOMPLETE, '125%']],
  ['a day', ClientTrainingDayPage, '/spring/legs', { [RESULTS]: results }, [RECORDED]],
  [
    'no program of the day',
    ClientTrainingDayPage,
    '/spring/legs',
    { 'my/program/spring': FAILURE },
    [FAILED],
  ],
  ['a day that is gone', ClientTrainingDayPage, '/spring/arms', {}, [NO_DAY]],
  [
    'no trainer',
    ClientTrainingDayPage,
    '/spring/legs',
    { [RESULTS]: results, 'my/trainer': FAILURE },
    [INCOMPLETE, RECORDED],
  ],
])('training: %s', async (_, component, path, changes, shown) => {
  Object.assign(answers, changes)
  await open(component, path)
  const findShown = () => TEXTS.filter((text) => document.body.textContent?.includes(text))
  // Compares the whole list, so a text from TEXTS that shows up unexpectedly fails the test as
  // well.
  await vi.waitFor(() => expect(findShown()).toEqual(shown))

  // Rows without a failing path end here, since there is nothing to retry.
  const failed = Object.keys(changes).filter((key) => answers[key] === FAILURE)
  if (failed.length === 0) return
  requests.length = 0
  await page.getByRole('button', { name: 'Повторить' }).click()
  // Method and query string are stripped, leaving bare paths. Equality with the failed ones shows
  // that the retry doesn't load again what had succeeded.
  await vi.waitFor(() =>
    expect(requests.map((request) => request.replace(/^GET |\?.*/g, ''))).toEqual(failed),
  )
})

// Unlike the "no dates" row, where the first read fails and the data is incomplete, here an
// earlier read is still in the cache, so the page calls it outdated.
test('dates that were read before count as saved when they can’t be read again', async () => {
  const queryClient = await open(ClientTrainingPage)
  await expect.element(page.getByText('125%')).toBeVisible()
  answers[STATUS] = FAILURE
  await queryClient.invalidateQueries()
  await expect.element(page.getByText(OUTDATED)).toBeVisible()
})

/** Scrolls repeatedly, since the page still grows while its fonts load. */
const scrollTo = (text: string, offsets: string[]) =>
  vi.waitFor(() => {
    // Throws while the text isn't on the page yet, which makes waitFor try again.
    page.getByText(text, { exact: true }).element().scrollIntoView()
    expect(requests.map((request) => request.split('offset=')[1])).toEqual(offsets)
  })

test('feedback comes page by page until one fails, and goes on when asked', async () => {
  const PAGE = 20
  let isDown = true
  answers['my/workout-results/feedback'] = (search: URLSearchParams) => {
    const offset = Number(search.get('offset'))
    // Only the first page gets through while the service is down.
    if (isDown && offset > 0) return FAILURE()
    // Offsets 0 and 20 give exercises 1 to 20 and 21 to 40; offset 40 gives an empty page, which
    // ends the list.
    return Array.from({ length: offset > PAGE ? 0 : PAGE }, (_, index) => ({
      workoutResultId: `${offset + index}`,
      exerciseName: `Упражнение ${offset + index + 1}`,
      recordedDate: '2030-05-01',
      feedback: { text: 'Чисто' },
    }))
  }
  await open(ClientFeedbackPage)
  await scrollTo('Упражнение 20', ['0', '20'])
  const again = page.getByRole('button', { name: 'Повторить загрузку' })
  await expect.element(again).toBeVisible()
  // The first page is still there, so the failure of the second must not be reported as one of the
  // whole list.
  await expect.element(page.getByText('Не удалось обновить фидбек')).not.toBeInTheDocument()

  isDown = false
  await again.click()
  // The second 20 is the repeated request after the failure; 40 is the one that finds nothing
  // more.
  await scrollTo('Упражнение 40', ['0', '20', '20', '40'])
})
