/*
 * Renders the client's home page in a browser against a fake service and checks what is shown and
 * what is sent. Tests put replies into `answers`, call `open`, and may swap replies later to play
 * a failure, a recovery or a slow service. The setup before each test restores the default replies
 * and empties `writes` and `errors`, so tests change these only within their own run. Replies held
 * back by `delay` make the states in between observable.
 */
import { VueQueryPlugin } from '@tanstack/vue-query'
import { createPinia } from 'pinia'
import { beforeEach, expect, test, vi } from 'vitest'
import { render } from 'vitest-browser-vue'
import { page, userEvent } from 'vitest/browser'
import { createMemoryHistory, createRouter } from 'vue-router'

import { markServerHealthy } from '@/core/connectivity'
import { setErrorToaster } from '@/core/errorToast'
import { keys } from '@/core/keyValues'
import { createAppQueryClient } from '@/core/queryClient'
import { queryKeys } from '@/core/queryKeys'
import { clearKeyValues } from '@/testing/clearKeyValues'
import { startFakeService } from '@/testing/fakeService'
import AppToaster from '@/ui/AppToaster.vue'
import { ConfirmDialog } from '@/ui/confirm'

import ClientHomePage from './ClientHomePage.vue'
import { emptyDay, workout } from './days.fixture'

/** The fake service's answers by method and path; functions are called for each request. */
let answers: Record<string, unknown>
/**
 * Bodies of POST requests in the order of arrival, including those that are then refused.
 */
let writes: unknown[]
let errors: string[]

async function answer(request: Request): Promise<unknown> {
  const { pathname, searchParams } = new URL(request.url)
  if (request.method === 'POST') writes.push(await request.json())
  // The key leaves out the query string; a reply that depends on it must be a function, which gets
  // the search parameters.
  const found = answers[`${request.method} ${pathname.replace('/api/v1.0/', '')}`]
  return typeof found === 'function' ? found(searchParams) : found
}

/** Returns an answer that arrives only when it is released. */
function delay() {
  // The promise runs its callback at once, so this placeholder is replaced before `delay` returns.
  let release: (answer: unknown) => void = () => undefined
  const pending = new Promise((resolve) => (release = resolve))
  // Requests made before and after the release share one promise and so get the same answer.
  return { answer: () => pending, release: (answer: unknown) => release(answer) }
}

/**
 * Builds a new Response for each request, since a response body can be read only once.
 */
const refuse = (status: number, detail?: string) => () => Response.json({ detail }, { status })

beforeEach(async () => {
  writes = []
  errors = []
  answers = {
    'GET my/dashboard': emptyDay,
    'GET my/program': [],
    'GET my/daily-target': refuse(404),
    'GET my/daily-steps': [],
    'GET my/notifications/center': { actions: [] },
    'POST my/daily-steps': {},
    'POST my/body-weights': () => new Response(null, { status: 204 }),
  }
  await startFakeService(answer)
  markServerHealthy()
  setErrorToaster((text) => errors.push(text))
  // Vitest runs the returned function after each test, so a faked clock doesn't reach the next
  // one.
  return () => {
    vi.unstubAllGlobals()
    vi.useRealTimers()
  }
})

/**
 * Only the test of the slow morning passes a scope: it opens the page twice with the same one and
 * expects the first page's data in the second.
 */
async function open(durableScope: string | null = null) {
  const queryClient = createAppQueryClient(() => durableScope)
  const empty = { render: () => '' }
  // The workout route has a name and parameters so that the address reached by a click can be
  // checked; the other route catches the remaining links.
  const router = createRouter({
    history: createMemoryHistory(),
    routes: [
      { path: '/c/workout/:programId/:dayId', name: 'c-workout', component: empty },
      { path: '/:page(.*)*', component: empty },
    ],
  })
  await render(AppToaster, { props: { position: 'top-left' } })
  await render(ConfirmDialog)
  const { unmount } = await render(ClientHomePage, {
    global: { plugins: [createPinia(), router, [VueQueryPlugin, { queryClient }]] },
  })
  return { queryClient, router, unmount }
}

/**
 * The match is exact because "Записать" is also the beginning of "Записать шаги" and "Записать
 * вес".
 */
const button = (name: string) => page.getByRole('button', { name, exact: true })
const text = (words: string | RegExp) => page.getByText(words)

test('a day with nothing in it has words for that, and no figures', async () => {
  // Only `Date` is faked, so the real timers behind requests and polling go on running.
  vi.useFakeTimers({ now: new Date('2026-04-19T07:30:00+03:00'), toFake: ['Date'] }) // a Sunday
  await open()
  await expect.element(page.getByRole('heading', { level: 1 })).toHaveTextContent('Доброе утро!')
  await expect.element(text('Нет тренировки на сегодня')).toBeVisible()
  await expect.element(text('Запишите первый вес')).toBeVisible()
  await expect.element(button('Записать первый вес')).toBeVisible()
  // `elements()` doesn't wait, so these checks mean something only after the awaited texts above
  // have shown that the page is loaded.
  for (const words of [/тренировок$/, /чек-ин/i, 'Шаги сегодня', 'КБЖУ']) {
    expect(text(words).elements()).toEqual([])
  }
  // The week ends with Sunday, which makes today the last item of the list.
  const today = page.getByRole('listitem').elements().at(-1)
  expect(today?.getAttribute('aria-current')).toBe('date')
  expect(today?.querySelector('.frame')?.textContent).toBe('—')
})

test('home comes by itself after a stumble of the service', async () => {
  const refused = vi.fn<() => Response>(refuse(500))
  answers['GET my/dashboard'] = refused
  await open()
  await expect.element(text('Не удалось загрузить главную')).toBeVisible()
  // The second request comes without a click, which proves that the page tries again by itself.
  // Only then does the service recover.
  await expect.poll(() => refused.mock.calls.length).toBe(2)
  answers['GET my/dashboard'] = emptyDay
  await expect.element(text('Запишите первый вес')).toBeVisible()
})

test('a check-in shows as soon as the bell has heard of it', async () => {
  const { queryClient } = await open()
  await expect.element(text('Запишите первый вес')).toBeVisible()
  const bell = queryKeys.my.notificationCenter()
  // The first answer of the notification centre must be in the cache before the replies are
  // changed; otherwise it could already contain the check-in.
  await expect.poll(() => queryClient.getQueryData(bell)).toBeDefined()
  const pendingCheckin = { checkInId: 'weekly', dueDate: '2026-04-18', daysRemaining: 0 }
  answers['GET my/dashboard'] = { ...emptyDay, pendingCheckin }
  answers['GET my/notifications/center'] = { actions: [{ id: 'weekly' }] }
  // Only the notification centre is invalidated here, so the new dashboard data must be fetched as
  // a consequence of its answer.
  await queryClient.invalidateQueries({ queryKey: bell })
  await expect.element(text(/^Чек-ин до/)).toBeVisible()
})

test('an open check-in stands before the next one; a next one in the past is not shown', async () => {
  const nextCheckin = { nextDueDate: '2026-04-25', daysRemaining: 5 }
  const pendingCheckin = { checkInId: 'weekly', dueDate: '2026-04-18', daysRemaining: -3 }
  answers['GET my/dashboard'] = { ...emptyDay, nextCheckin, pendingCheckin }
  const { queryClient } = await open()
  await expect.element(button('Чек-ин до 18 апр. 2026 г. Просрочен на 3 дня')).toBeVisible()
  // The next check-in would be a link, so having no link on the page shows that the open one has
  // displaced it.
  expect(page.getByRole('link').elements()).toEqual([])

  const refresh = () => queryClient.invalidateQueries({ queryKey: queryKeys.my.dashboard() })
  answers['GET my/dashboard'] = { ...emptyDay, nextCheckin }
  await refresh()
  await expect
    .element(page.getByRole('link', { name: 'Следующий чек-ин через 5 дней' }))
    .toHaveAttribute('href', '/c/notifications#checkin-settings')
  // One day in the past is enough for the next check-in to vanish.
  answers['GET my/dashboard'] = { ...emptyDay, nextCheckin: { ...nextCheckin, daysRemaining: -1 } }
  await refresh()
  await expect.element(page.getByRole('link')).not.toBeInTheDocument()
})

test('a recorded workout leaves the other days, and marks those done today', async () => {
  // This is still 21:30 on 15 April in UTC. A page that took today's date from UTC would mark the
  // lower day as done instead of the upper one.
  vi.useFakeTimers({ now: new Date('2026-04-16T00:30:00+03:00'), toFake: ['Date'] })
  const day = { dayOfWeek: null, timesPerWeek: 2, exercises: [{}, {}] }
  Object.assign(answers, {
    'GET my/dashboard': { ...emptyDay, todayWorkout: { ...workout, alreadyRecordedToday: true } },
    'GET my/program/strength': {
      trainingDays: [
        { ...day, id: 'upper', name: 'Верх' },
        { ...day, id: 'lower', name: 'Низ' },
      ],
    },
    'GET my/workout-results/program-days-status': [
      { trainingDayId: 'upper', lastCompletedDate: '2026-04-16' },
      { trainingDayId: 'lower', lastCompletedDate: '2026-04-15' },
    ],
  })
  const { router } = await open()
  await expect.element(text('Уже записана')).toBeVisible()
  await expect.element(button('Начать тренировку')).not.toBeInTheDocument()
  await button('Записать другой день').click()
  await expect.element(page.getByRole('button', { name: /^Верх .*Записано сегодня/ })).toBeVisible()
  // The pattern ends with the number of exercises, so a mark for a workout recorded today would
  // make it fail.
  await page.getByRole('button', { name: /^Низ .* 2 упражнения$/ }).click()
  await expect.element(page.getByRole('dialog')).not.toBeInTheDocument()
  expect(router.currentRoute.value.fullPath).toBe('/c/workout/strength/lower')
})

test.each([
  [500, 'Не удалось загрузить главную'],
  [503, 'Нет связи с сервером'],
])('without any data, status %i reads "%s" and can be tried again', async (status, title) => {
  answers['GET my/dashboard'] = refuse(status)
  // The permissions are refused as well, so that the connection can't be found restored before the
  // click.
  answers['GET auth/permissions'] = refuse(status)
  await open()
  const alert = page.getByRole('alert')
  await expect.element(alert).toHaveTextContent(title)
  // The connection returns only with the click: otherwise, the page would notice it and reload by itself.
  const restore = () => (answers['GET auth/permissions'] = {})
  // Capturing on the window runs before the button's own handler, so the permissions answer again
  // by the time the page retries.
  window.addEventListener('click', restore, { capture: true, once: true })
  const summary = delay()
  answers['GET my/dashboard'] = summary.answer
  await button('Повторить').click()
  // The held reply keeps the page in its loading state long enough to see the disabled button.
  await expect.element(button('Загружаем…')).toBeDisabled()
  summary.release(emptyDay)
  await expect.element(text('Эта неделя')).toBeVisible()
  await expect.element(alert).not.toBeInTheDocument()
})

test('data of earlier stays on the page when it can not be refreshed', async () => {
  answers['GET my/dashboard'] = { ...emptyDay, workoutStreak: 3 }
  const { queryClient } = await open()
  await expect.element(text('3 тренировки')).toBeVisible()
  answers['GET my/dashboard'] = refuse(500)
  await queryClient.invalidateQueries({ queryKey: queryKeys.my.dashboard() })
  await expect.element(text(/^Показаны сохранённые данные/)).toBeVisible()
  // The streak of 3 comes from the earlier answer and must remain beside the notice about the
  // failed refresh.
  await expect.element(text('3 тренировки')).toBeVisible()
  answers['GET my/dashboard'] = emptyDay
  await button('Повторить').click()
  await expect.element(text(/^Показаны сохранённые данные/)).not.toBeInTheDocument()
})

test('on a slow morning the day before stands in, with the workout of today', async () => {
  // Values kept on the device by earlier runs could otherwise stand in for the data that this test
  // stores itself.
  await clearKeyValues()
  vi.useFakeTimers({ now: new Date('2026-04-16T12:00:00+03:00'), toFake: ['Date'] })
  // The workout counts as recorded on 16 April only. If the stored summary were shown unchanged
  // the next morning, the start button would be missing.
  const recorded = { ...workout, alreadyRecordedToday: true }
  const day = { timesPerWeek: null, exercises: [] }
  Object.assign(answers, {
    'GET my/dashboard': { ...emptyDay, workoutStreak: 3, todayWorkout: recorded },
    'GET my/program': [{ id: 'strength', status: 'Active' }],
    'GET my/program/strength': {
      id: 'strength',
      name: 'Сила',
      scheduleModeId: 1,
      duration: { startDate: '2026-04-06', endDate: '2026-05-03' },
      trainingDays: [
        { ...day, id: 'upper', name: 'Верх', dayOfWeek: 4 },
        { ...day, id: 'lower', name: 'Низ', dayOfWeek: 5 },
      ],
    },
    'GET my/workout-results/program-days-status': [],
  })
  const { unmount } = await open('anna')
  await expect.element(text('Уже записана')).toBeVisible()
  // The summary must have reached the device's storage before the page is closed, or the second
  // visit would have nothing to show.
  await vi.waitFor(async () => expect(String(await keys())).toContain('"dashboard"'))
  await unmount()

  // 17 April is a Friday, so day 5 of the program, "Низ", is due instead of Thursday's "Верх".
  vi.useFakeTimers({ now: new Date('2026-04-17T07:00:00+03:00'), toFake: ['Date'] })
  const summary = delay()
  answers['GET my/dashboard'] = summary.answer
  await open('anna')
  // The summary is still held back: the heading comes from the program, and the streak of 3 from
  // the day before.
  await expect.element(page.getByRole('heading', { name: 'Низ' })).toBeVisible()
  await expect.element(text('3 тренировки')).toBeVisible()
  await expect.element(button('Начать тренировку')).toBeVisible()
  // Waiting alone doesn't bring up the notice about stored data; it appears once the request has
  // failed.
  await expect.element(text(/^Показаны сохранённые данные/)).not.toBeInTheDocument()
  summary.release(Response.json({}, { status: 500 }))
  await expect.element(text(/^Показаны сохранённые данные/)).toBeVisible()
  await expect.element(text('3 тренировки')).toBeVisible()
})

test.each([
  [10_000, 4449, /^4.449.\/ 10.000$/, '44%'],
  [10_000, 12_500, /^12.500.\/ 10.000$/, 'Выполнено'],
  [0, undefined, /^0.\/ 0$/, 'Выполнено'],
])('target %i, steps %s', async (targetSteps, stepsCount, figures, state) => {
  answers['GET my/daily-target'] = { targetSteps, trainerComment: null }
  // A row without steps gives an empty list, as the service has no entry for that day.
  answers['GET my/daily-steps'] = stepsCount ? [{ stepsCount }] : []
  await open()
  // The dots in the patterns match the separators of the formatted figures, such as a non-breaking
  // space. 4449 of 10,000 is 44.49 percent, shown as 44%; a target of 0 counts as reached.
  await expect.element(text(figures)).toBeVisible()
  await expect.element(text(state)).toBeVisible()
  await expect.element(button(stepsCount ? 'Изменить запись' : 'Записать шаги')).toBeVisible()
})

test('steps that can not be read are unknown, not none, and come by themselves', async () => {
  answers['GET my/daily-target'] = { targetSteps: 10_000, trainerComment: null }
  answers['GET my/daily-steps'] = refuse(500)
  await open()
  await expect.element(text(/^Н\/Д.\/ 10.000$/)).toBeVisible()
  // A failed reading must not look like a day without steps.
  await expect.element(text('0%')).not.toBeInTheDocument()
  // Nothing is clicked after this: the page has to read the steps again by itself, and 5000 of
  // 10,000 gives 50%.
  answers['GET my/daily-steps'] = [{ stepsCount: 5000 }]
  await expect.element(text('50%')).toBeVisible()
})

test.each([
  ['can not be read', refuse(500), 'Не удалось узнать, сколько уже записано'],
  ['come too late', [{ stepsCount: 5000 }], /уже записано 5.000, вы вводите 1.200/],
])('steps that %s are replaced by fewer ones only on demand', async (_, stored, question) => {
  const reading = delay()
  answers['GET my/daily-target'] = { targetSteps: 10_000, trainerComment: null }
  answers['GET my/daily-steps'] = refuse(500)
  await open()
  await button('Записать шаги').click()
  // The reply is swapped while the dialog is open, so the reading stays undecided until after the
  // save button is pressed.
  answers['GET my/daily-steps'] = reading.answer
  const field = page.getByLabelText('Шаги за день')
  await field.fill('1200')
  await button('Записать').click()
  // In one case the reading fails, in the other it brings 5000 steps, more than the 1200 typed.
  // Either way a question must come before anything is written.
  reading.release(typeof stored === 'function' ? stored() : stored)
  await expect.element(text(question)).toBeVisible()
  await page.getByRole('alertdialog').getByRole('button', { name: 'Отмена' }).click()
  await expect.element(field).toHaveValue('1200')
  // Cancelling keeps the typed value and sends nothing.
  expect(writes).toEqual([])

  await button('Записать').click()
  // With the stored steps still unknown, the question comes again and has to be confirmed. Once
  // the 5000 are known, the second attempt is written without another question.
  if (typeof stored === 'function') await button('Заменить').click()
  await vi.waitFor(() => expect(writes).toMatchObject([{ stepsCount: 1200 }]))
})

test('at midnight the day begins anew; what is being typed belongs to the day before', async () => {
  const now = new Date('2026-04-16T23:59:30+03:00')
  // The interval functions are faked too, so that advancing the clock also fires the page's
  // intervals.
  vi.useFakeTimers({ now, toFake: ['Date', 'setInterval', 'clearInterval'] })
  answers['GET my/dashboard'] = { ...emptyDay, workoutStreak: 3 }
  answers['GET my/daily-target'] = { targetSteps: 10_000, trainerComment: null }
  answers['GET my/daily-steps'] = [{ stepsCount: 9000 }]
  await open()
  await expect.element(text('90%')).toBeVisible()
  await button('Записать первый вес').click()
  await page.getByLabelText('Вес, кг').fill('61,7')

  answers['GET my/dashboard'] = { ...emptyDay, workoutStreak: 4 }
  const steps = delay()
  answers['GET my/daily-steps'] = steps.answer
  // 60 seconds after 23:59:30 it is 00:00:30 on 17 April.
  vi.advanceTimersByTime(60_000)
  // Hands the intervals back to the browser while the date stays just after midnight.
  vi.useFakeTimers({ now: new Date('2026-04-17T00:00:30+03:00'), toFake: ['Date'] })
  await expect.element(text('4 тренировки')).toBeVisible()
  // The new day's steps are still on their way, and yesterday's 90% must not fill the gap.
  await expect.element(text('90%')).not.toBeInTheDocument()
  steps.release([])
  await expect.element(text('0%')).toBeVisible()

  // The weight dialog was opened before midnight and keeps its date, so 61,7 is sent for 16 April.
  // The steps dialog opened afterwards starts with the 17th.
  await expect.element(text('16 апр. 2026 г.')).toBeVisible()
  await button('Записать').click()
  await vi.waitFor(() => expect(writes).toEqual([{ weight: 61.7, recordedDate: '2026-04-16' }]))
  await button('Записать шаги').click()
  await expect.element(text('17 апр. 2026 г.')).toBeVisible()
})

test.each([390, 1280])('at %i px every card takes the place of its skeleton', async (width) => {
  await page.viewport(width, 900)
  // Three separate replies let the cards arrive one after another, so a shift can be traced to the
  // card that caused it.
  const [summary, target, steps] = [delay(), delay(), delay()]
  answers['GET my/dashboard'] = summary.answer
  answers['GET my/daily-target'] = target.answer
  answers['GET my/daily-steps'] = steps.answer
  await open()
  // Takes the first four blocks in document order, whether skeleton, card or link. Rounding to
  // whole pixels ignores differences in fractions.
  const listPlaces = () =>
    [...document.querySelectorAll('[data-slot="skeleton"], [data-slot="card"], a[href]')]
      .slice(0, 4)
      .map((block) => block.getBoundingClientRect())
      .map(({ top, height }) => [Math.round(top), Math.round(height)])
  await expect.element(page.getByRole('status')).toBeInTheDocument()
  // Measured while all three replies are held back, so these are the places of the skeletons.
  const places = listPlaces()
  expect(places).toHaveLength(4)

  const nextCheckin = { nextDueDate: '2026-04-25', daysRemaining: 5 }
  const currentWeight = { currentWeight: 68.4, trend: 'down', weeklyChange: -0.46 }
  summary.release({ ...emptyDay, nextCheckin, todayWorkout: workout, currentWeight })
  // Content must be visible before measuring, or the skeletons would be compared with themselves.
  await expect.element(button('Начать тренировку')).toBeVisible()
  expect(listPlaces()).toEqual(places)
  target.release({ targetSteps: 10_000, trainerComment: 'Пешком до офиса' })
  await expect.element(button('Записать вес')).toBeVisible()
  expect(listPlaces()).toEqual(places)
  steps.release([{ stepsCount: 900 }])
  await expect.element(button('Изменить запись')).toBeVisible()
  expect(listPlaces()).toEqual(places)
})

test('steps within the limits are written; refused ones stay in the dialog', async () => {
  answers['GET my/daily-target'] = { targetSteps: 10_000, trainerComment: 'Пешком до офиса' }
  answers['GET my/daily-steps'] = [{ stepsCount: 900 }]
  answers['POST my/daily-steps'] = refuse(500)
  await open()
  await button('Комментарий').click()
  await expect.element(text('Пешком до офиса')).toBeVisible()

  await button('Изменить запись').click()
  const field = page.getByLabelText('Шаги за день')
  await expect.element(field).toHaveValue('900')
  const impossible = 'Введите корректное число шагов (0 – 200000)'
  const refusals = { '': impossible, '-1': impossible, '200001': impossible }
  // The order of the entries doesn't matter, since the field is filled anew each time. A fraction
  // such as 12.345 gets a message of its own, apart from the one for the range.
  for (const [steps, fault] of Object.entries({ ...refusals, '12.345': 'Введите целое число' })) {
    await field.fill(steps)
    await button('Записать').click()
    await expect.element(text(fault)).toBeVisible()
  }
  expect(writes).toEqual([])

  // The largest number allowed passes the check and reaches the service, whose refusal leaves the
  // dialog open with the value in it.
  await field.fill('200000')
  await button('Записать').click()
  await vi.waitFor(() => expect(errors).toEqual(['Не удалось записать шаги']))
  await expect.element(field).toHaveValue('200000')
  answers['POST my/daily-steps'] = {}
  // The smallest number allowed is also below the 900 already stored, but those were known when
  // the dialog opened, so no question comes.
  await field.fill('0')
  await button('Записать').click()
  await expect.element(field).not.toBeInTheDocument()
  // The refused 200,000 is listed too, because bodies are recorded before the reply is chosen.
  expect(writes).toMatchObject([{ stepsCount: 200_000 }, { stepsCount: 0 }])
})

test('another day has steps of its own, but what was typed stays', async () => {
  vi.useFakeTimers({ now: new Date('2026-04-16T12:00:00+03:00'), toFake: ['Date'] })
  const stepsByDate: Record<string, number> = { '2026-04-16': 4000, '2026-04-15': 9000 }
  answers['GET my/daily-target'] = { targetSteps: 10_000, trainerComment: null }
  // Answers by the `from` date of the query. 14 April has no entry and gives an empty list, which
  // leaves the field empty rather than at 0.
  answers['GET my/daily-steps'] = (query: URLSearchParams) => {
    const stepsCount = stepsByDate[query.get('from') ?? '']
    return stepsCount ? [{ stepsCount }] : []
  }
  await open()
  const field = page.getByLabelText('Шаги за день')
  const choose = async (day: string) => {
    await page.getByRole('button', { name: 'Дата' }).click()
    await text(day).click()
  }
  await button('Изменить запись').click()
  await expect.element(field).toHaveValue('4000')
  await choose('15')
  await expect.element(field).toHaveValue('9000')
  await choose('14')
  await expect.element(field).toHaveValue('')
  await field.fill('7000')
  // The 15th has 9000 steps of its own, but once something has been typed, a change of date no
  // longer overwrites the field.
  await choose('15')
  await button('Записать').click()
  await vi.waitFor(() => expect(writes).toEqual([{ stepsCount: 7000, recordedDate: '2026-04-15' }]))
})

test('a weight is typed with a comma, checked on sending and kept when refused', async () => {
  const currentWeight = { currentWeight: 68.4, trend: 'down', weeklyChange: -0.46 } as const
  answers['GET my/dashboard'] = { ...emptyDay, currentWeight }
  answers['POST my/body-weights'] = refuse(422, 'Дата раньше начала работы')
  await open()
  await expect.element(text(/^68,4.кг$/)).toBeVisible()
  // The weekly change of -0.46 is rounded to one decimal.
  await expect.element(text('0,5 кг/нед')).toBeVisible()

  await button('Записать вес').click()
  const field = page.getByLabelText('Вес, кг')
  const fieldError = text('Введите вес больше 0 и не больше 500 кг')
  await field.fill('500,1')
  // Typing a value just over the limit shows no fault yet; the check begins with the first attempt
  // to send.
  await expect.element(fieldError).not.toBeInTheDocument()
  await userEvent.keyboard('{Enter}')
  await expect.element(fieldError).toBeVisible()
  await expect.element(field).toBeInvalid()
  // After that attempt the message stays for each further invalid value without sending again,
  // also for an empty field and for words.
  for (const weight of ['0', '-2', '', 'семь']) {
    await field.fill(weight)
    await expect.element(fieldError).toBeVisible()
  }
  expect(writes).toEqual([])

  await field.fill('68,2')
  await userEvent.keyboard('{Enter}')
  // The text that the service gives as `detail` is what the person gets to read.
  await vi.waitFor(() => expect(errors).toEqual(['Дата раньше начала работы']))
  await expect.element(field).toHaveValue('68,2')
  answers['POST my/body-weights'] = () => new Response(null, { status: 204 })
  await button('Записать').click()
  await expect.element(field).not.toBeInTheDocument()
  // The same weight appears twice: the refused attempt and the repeated one. The typed comma has
  // become a decimal point.
  expect(writes).toMatchObject([{ weight: 68.2 }, { weight: 68.2 }])
})
