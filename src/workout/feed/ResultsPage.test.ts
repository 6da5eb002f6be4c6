/*
 * Runs the results page in a browser against a fake service and checks its cards, the drawer,
 * keyboard focus and slow or failed answers. The service looks into `answers` at the moment of
 * each request, so a test fills in the days it needs before it opens the page and may replace them
 * later to change what a refetch gets. `openResults` mounts the page with a new query client and
 * router and returns both for tests that watch them. The last test needs no page and calls
 * `groupSessions` directly.
 */
import { VueQueryPlugin } from '@tanstack/vue-query'
import { createPinia } from 'pinia'
import { beforeEach, expect, test } from 'vitest'
import { render } from 'vitest-browser-vue'
import { page, userEvent } from 'vitest/browser'
import { createMemoryHistory, createRouter, RouterView } from 'vue-router'

import { createAppQueryClient } from '@/core/queryClient'
import { queryKeys } from '@/core/queryKeys'
import type { WorkoutFeedSession } from '@/domain/workoutFeed'
import { startFakeService } from '@/testing/fakeService'

import { groupSessions } from './groupSessions'
import ResultsPage from './ResultsPage.vue'

/**
 * By default a session done in full, 5 of 5. `exercises` holds a single empty entry all the same,
 * so the counts that the cards show come from the summary fields and not from the length of that
 * list.
 */
const createSession = (changes: Partial<WorkoutFeedSession> = {}): WorkoutFeedSession => ({
  clientId: 'anna',
  clientName: 'Анна Ковалёва',
  avatarUrl: null,
  programId: 'program',
  programName: 'Верх / Низ',
  trainingDayId: 'upper',
  trainingDayName: 'Верх A',
  recordedDate: '2024-05-03',
  totalExercises: 5,
  completedExercises: 5,
  doneCount: 5,
  skippedCount: 0,
  partialCount: 0,
  substitutedCount: null,
  averageRpe: null,
  totalVolume: 0,
  hasDeload: false,
  deloadReasonId: null,
  exercises: [{}],
  ...changes,
})

/** Answers by the requested number of days; undefined: the service fails. */
let answers: Record<string, Promise<WorkoutFeedSession[]> | WorkoutFeedSession[] | undefined>
/**
 * Grows while a test runs, so a test can poll it for requests still to come.
 */
let requests: string[]

beforeEach(async () => {
  // Clears the state an earlier test may have left on the browser's own history entry, which the
  // router's memory history doesn't touch.
  history.replaceState(null, '')
  answers = {}
  requests = await startFakeService(async ({ url }) => {
    // For "workout-feed?days=30" this is the string "30", which is also the key in `answers`; for
    // other addresses it is undefined.
    const days = /workout-feed\?days=(\d+)/.exec(url)?.[1]
    if (url.includes('day-summary')) return new Response(null, { status: 204 })
    if (!days) return url.includes('day-dates') ? ['2024-05-10', '2024-05-03'] : []
    // A plain list passes through `await` at once, while a promise holds the answer back until the
    // test resolves it.
    const sessions = await answers[days]
    return sessions ? { sessions } : new Response(null, { status: 500 })
  })
})

async function openResults() {
  const queryClient = createAppQueryClient()
  // The client's route is here only as the target of the link on a card, so it renders nothing.
  const routes = [
    { path: '/', component: ResultsPage },
    { path: '/clients/:clientId', name: 'client-overview', component: { render: () => null } },
  ]
  const router = createRouter({ history: createMemoryHistory(), routes })
  // The first route must be resolved before rendering, or `RouterView` would start out empty.
  await router.push('/')
  await render(RouterView, {
    global: { plugins: [createPinia(), router, [VueQueryPlugin, { queryClient }]] },
  })
  return { queryClient, router }
}

/**
 * Joins runs of whitespace into one plain space, including the no-break spaces of formatted
 * numbers, so that "12 346" can be matched as typed. Texts of neighbouring elements may touch,
 * hence the many optional spaces in the patterns.
 */
const readCards = () =>
  page
    .getByRole('article')
    .elements()
    .map(({ textContent }) => textContent?.replace(/\s+/g, ' '))

test('cards tell by date how each session went', async () => {
  // Five sessions on three dates, newest first. 12345.6 has to be rounded to 12 346, and 22 / 3 to
  // 7.33.
  answers[7] = [
    createSession({
      totalVolume: 12345.6,
      averageRpe: 22 / 3,
      exercises: [{ attachmentCount: 2 }],
    }),
    createSession({ clientId: 'ilya', skippedCount: 3, doneCount: 0, completedExercises: 0 }),
    createSession({ recordedDate: '2024-05-02', skippedCount: 1, substitutedCount: 1 }),
    createSession({ recordedDate: '2024-05-01', hasDeload: true, deloadReasonId: 1 }),
    createSession({ recordedDate: '2024-05-01', clientId: 'ilya', completedExercises: 2 }),
  ]
  await openResults()
  // `elements()` below reads the page once without retrying, so the cards of the last date must be
  // there first.
  await expect.element(page.getByRole('article').nth(3)).toBeVisible()
  const dates = page.getByRole('heading', { level: 2 }).elements()
  // Each heading ends with the number of sessions on its date.
  expect(dates.map(({ textContent }) => textContent?.trim())).toEqual([
    expect.stringMatching(/^3 мая.*2$/),
    expect.stringMatching(/^2 мая.*1$/),
    expect.stringMatching(/^1 мая.*2$/),
  ])
  // The second pattern ends right after the volume, which proves that a missing rating and missing
  // videos leave no label. The third card counts as partial despite 5/5, because one exercise was
  // skipped; the last one because only 2 of 5 are done.
  expect(readCards()).toEqual([
    expect.stringMatching(/Выполнено: 5\/5 ?12 346 кг ?RPE 7\.33 ?Видео: ?2/),
    expect.stringMatching(/Пропущено: 0\/5 ?0 кг ?$/),
    expect.stringMatching(/Частично: 5\/5 ?0 кг ?Замены упражнений: ?1/),
    expect.stringContaining('Разгрузка · Болезнь'),
    expect.stringContaining('Частично: 2/5'),
  ])
})

test('a card opens its own date, and the name the client', async () => {
  answers[7] = [createSession()]
  const { router } = await openResults()
  const button = page.getByRole('button', { name: 'Верх A' })
  // Clicks a point on the card, not the button element, since the card's surface has to open the
  // drawer too.
  await page.getByRole('article').click({ position: { x: 300, y: 90 } })
  const chip = page.getByRole('button', { name: /^3 мая/ })
  await expect.element(chip).toHaveAttribute('aria-pressed', 'true')
  // Opening the drawer must ask for one day's summary only, and the next line checks that it is
  // the card's date.
  await expect.poll(() => requests.filter((path) => path.includes('day-summary'))).toHaveLength(1)
  expect(requests.at(-1)).toContain('date=2024-05-03')

  // Reopened, the drawer starts with the card's date, not with the one looked at before.
  await page.getByRole('button', { name: /^10 мая/ }).click()
  await page.getByRole('button', { name: 'Закрыть' }).click()
  await button.click()
  await expect.element(chip).toHaveAttribute('aria-pressed', 'true')
  await page.getByRole('button', { name: 'Закрыть' }).click()

  // The link lies inside the clickable card, so following it must not open the drawer as well.
  await page.getByRole('link', { name: 'Анна Ковалёва' }).click()
  await expect.poll(() => router.currentRoute.value.path).toBe('/clients/anna')
  await expect.element(page.getByRole('dialog')).not.toBeInTheDocument()
})

test('a keyboard misses no session, however quick it is', async () => {
  const names = Array.from({ length: 40 }, (_, index) => `Клиент ${index}`)
  // Ten sessions for each of four dates, from the 20th down to the 17th. `groupSessions` cuts each
  // date into blocks of 2, 4 and 4, so the focus has to cross many block borders.
  answers[7] = names.map((clientName, index) => {
    const recordedDate = `2024-05-${20 - Math.floor(index / 10)}`
    return createSession({ clientId: clientName, clientName, recordedDate })
  })
  await openResults()
  // Gives the client's name on the card that holds the focus, or undefined once the focus has left
  // the list, which makes the comparison fail.
  const findFocused = () => document.activeElement?.closest('article')?.querySelector('a')
  // Presses the keys again without waiting for the list to render. A card has two stops, the link
  // and the button, so two Tabs lead to the same stop on the next card.
  const walk = async (keys: string) => {
    const visited = [findFocused()?.textContent]
    while (visited.length < names.length) {
      await userEvent.keyboard(keys)
      visited.push(findFocused()?.textContent)
    }
    return visited
  }
  await expect.element(page.getByRole('link').first()).toBeVisible()
  document.querySelector<HTMLElement>('article a')?.focus()
  expect(await walk('{Tab}{Tab}')).toEqual(names)
  // Starts on the last card, where the walk forward has ended.
  expect(await walk('{Shift>}{Tab}{Tab}{/Shift}')).toEqual(names.toReversed())
})

test('each choice of days shows its own answer, however late others come', async () => {
  // The promise's executor runs at once, so this is the real resolver before the page opens.
  let answerMonth: (sessions: WorkoutFeedSession[]) => void = () => undefined
  answers = {
    7: [createSession({ clientName: 'Неделя' })],
    30: new Promise((resolve) => (answerMonth = resolve)),
  }
  const { queryClient } = await openResults()
  await expect.element(page.getByText('Неделя')).toBeVisible()
  await page.getByRole('button', { name: '30 дней' }).click()
  await expect.element(page.getByLabelText('Загрузка результатов тренировок')).toBeVisible()
  await page.getByRole('button', { name: '7 дней' }).click()
  answerMonth([createSession({ clientName: 'Месяц' })])
  // Once nothing is being fetched, the month's late answer has had its chance to displace the week
  // wrongly.
  await expect.poll(() => queryClient.isFetching()).toBe(0)
  await expect.element(page.getByText('Неделя')).toBeVisible()
  await page.getByRole('button', { name: '30 дней' }).click()
  await expect.element(page.getByText('Месяц')).toBeVisible()

  // From here on each request for the feed fails. The month stays visible from the cache with a
  // notice, while 3 days were never loaded and can only show the error.
  answers = {}
  await queryClient.invalidateQueries({ queryKey: queryKeys.workoutFeed.all() })
  await expect.element(page.getByText(/Показаны сохранённые результаты/)).toBeVisible()
  await expect.element(page.getByText('Месяц')).toBeVisible()
  await page.getByRole('button', { name: '3 дня' }).click()
  await expect.element(page.getByRole('alert')).toHaveTextContent('Записи тренировок не потеряны')
})

// With 19 sessions the blocks hold 3, 4, 4, 4 and 4; the twentieth fills up the first, and the
// others keep their ids and sessions.
test('a new session leaves all blocks but the first as they are', () => {
  const sessions = Array.from({ length: 20 }, (_, index) => createSession({ clientId: `${index}` }))
  const [before] = groupSessions(sessions.slice(1))
  const [after] = groupSessions(sessions)
  expect(after?.blocks.flatMap((block) => block.sessions)).toEqual(sessions)
  expect(after?.blocks.slice(1)).toEqual(before?.blocks.slice(1))
})
