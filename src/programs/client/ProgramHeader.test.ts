/*
 * Mounts the program header in a browser page together with the confirm dialog and the toaster,
 * then checks what it shows and which writes it sends. The fake service answers a GET with
 * `programs`; another request is noted in `sent` and answered with a copy of `answer`. A test sets
 * these variables first, calls `open`, presses buttons through the helpers, and finally compares
 * `sent` with the writes it expects. Because writes leave some time after a click, most
 * comparisons poll or follow a visible toast.
 */
import { VueQueryPlugin } from '@tanstack/vue-query'
import { createPinia } from 'pinia'
import { beforeEach, expect, test, vi } from 'vitest'
import { render } from 'vitest-browser-vue'
import { page } from 'vitest/browser'
import { h, reactive } from 'vue'

import { setErrorToaster } from '@/core/errorToast'
import { createAppQueryClient } from '@/core/queryClient'
import { queryKeys } from '@/core/queryKeys'
import type { AssignedProgram, SplitName } from '@/domain/program'
import { startFakeService } from '@/testing/fakeService'
import AppToaster from '@/ui/AppToaster.vue'
import { ConfirmDialog } from '@/ui/confirm'

import { dayOf, strength } from './program.fixture'
import ProgramHeader from './ProgramHeader.vue'

let sent: unknown[]
let answer: Response
/** The client's programs. */
let programs: { id: string; name: string; status: string }[]

// Resets the shared variables, so that a list or a refusal set by one test doesn't reach the next.
beforeEach(async () => {
  await page.viewport(1280, 800)
  sent = []
  programs = []
  answer = new Response(null, { status: 204 })
  await startFakeService(async (request) => {
    if (request.method === 'GET') return programs
    // A write with a body is noted as parsed JSON, one without a body as its URL. That is why an
    // activation appears in `sent` as a string.
    sent.push(await request.text().then((body) => (body ? JSON.parse(body) : request.url)))
    // A copy is handed out, so that one `Response` can answer several writes.
    return answer.clone()
  })
  // Vitest runs a function returned from `beforeEach` after the test, which here takes back
  // stubbed globals.
  return () => vi.unstubAllGlobals()
})

/**
 * Returns the reactive program behind the header. Changing it later re-renders the header, because
 * the render function spreads it anew.
 */
async function open(changes: Partial<AssignedProgram> = {}): Promise<AssignedProgram> {
  const queryClient = createAppQueryClient()
  const program = reactive({ ...strength, ...changes })
  const queryKey = queryKeys.programs.assignedDetail(program.id)
  // Adds the query to the cache without running it. Whoever fetches this key later gets the
  // program as it is at that moment, with the changes a test has made since.
  queryClient.getQueryCache().build(queryClient, { queryKey, queryFn: () => ({ ...program }) })
  await render(
    () => [h(ProgramHeader, { program: { ...program } }), h(ConfirmDialog), h(AppToaster)],
    {
      global: { plugins: [createPinia(), [VueQueryPlugin, { queryClient }]] },
    },
  )
  return program
}

const button = (name: string) => page.getByRole('button', { name, exact: true })

async function choose(select: string, option: string): Promise<void> {
  await page.getByRole('combobox', { name: select }).click()
  await page.getByRole('option', { name: option }).click()
}
const SCHEDULE = 'Режим расписания программы'
const FEEDBACK = 'Режим обратной связи клиента'

/**
 * Two days that come 2 and 3 times a week, so 5 trainings a week.
 */
const withTimes = [2, 3].map((timesPerWeek) => dayOf(`${timesPerWeek}`, { timesPerWeek }))

// By weekdays, 3 days over 8 weeks make 24, and 6 of 24 is 25%. By frequency, 2 + 3 times over 4
// weeks make 20, and 5 of 20 is 25% again. With 0 weeks there is nothing to divide by, and 0% is
// expected.
test.each<[string, Partial<AssignedProgram>, string, string]>([
  ['weekdays', {}, '25%', 'Выполнено: 6 из 24 дней'],
  [
    'frequency',
    {
      scheduleModeId: 2,
      trainingDays: withTimes,
      completionRate: { completedDays: 5 },
      duration: { ...strength.duration, weeks: 4 },
    },
    '25%',
    'Выполнено: 5 из 20 дней',
  ],
  ['no weeks', { duration: { ...strength.duration, weeks: 0 } }, '0%', 'Выполнено: 6 из 0 дней'],
])('progress with %s', async (_, changes, percentage, days) => {
  await open(changes)
  await expect.element(page.getByText(percentage, { exact: true })).toBeVisible()
  await expect.element(page.getByText(days)).toBeVisible()
})

/**
 * What a change of modes carries along from the fixture, where the split "Upper/Lower" is sent as
 * id 2.
 */
const settings = { name: 'Сила', splitId: 2, clientFeedbackModeId: 1 }

// In the first case a stored mode of null is shown as weekdays, yet choosing weekdays still sends
// it; day `a` keeps its 5, and `b` and `c`, which have no weekday, get 2 and 3. In the second,
// choosing the stored mode sends nothing, so the frequency is the one write, with null in place of
// weekdays.
test.each<[string, Partial<AssignedProgram>, string, string[], unknown]>([
  [
    'weekdays where none were stored',
    { scheduleModeId: null },
    SCHEDULE,
    ['По дням недели'],
    { ...settings, scheduleModeId: 1, weekdaysByDayId: { a: 5, b: 2, c: 3 } },
  ],
  [
    'a frequency, after what was stored already',
    {},
    SCHEDULE,
    ['По дням недели', 'По частоте'],
    { ...settings, scheduleModeId: 2, weekdaysByDayId: null },
  ],
  [
    'numbers for feedback',
    {},
    FEEDBACK,
    ['Числа RPE/RIR'],
    { ...settings, clientFeedbackModeId: 2 },
  ],
])(
  'choosing %s sends it with the other settings',
  async (_, changes, select, options, expected) => {
    await open(changes)
    for (const option of options) await choose(select, option)
    await expect.poll(() => sent).toEqual([expected])
  },
)

/**
 * A period far ahead, so that the draft isn't over by the real clock, which these tests don't
 * replace.
 */
const ahead = { startDate: '2099-02-02', endDate: '2099-03-29', weeks: 8 }

// A completed program isn't ended by the activation, so no question comes up and one click is
// enough.
test('a draft is activated at once, unless that ends the program that runs', async () => {
  programs = [{ id: 'past', name: 'Осень', status: 'Completed' }]
  await open({ status: 'Draft', duration: ahead })
  await button('Активировать').click()
  await expect.element(page.getByText('Программа активирована')).toBeVisible()
  expect(sent).toHaveLength(1)
})

test('who activates a draft learns first which program it ends', async () => {
  programs = [
    { id: 'past', name: 'Осень', status: 'Completed' },
    { id: 'running', name: 'Зима', status: 'Active' },
  ]
  await open({ status: 'Draft', duration: ahead })
  // The locator looks the dialog up whenever it is used, so it can be made before the dialog opens
  // and serves for the second opening too.
  const question = page.getByRole('alertdialog', { name: 'Активировать программу?' })
  await button('Активировать').click()
  await expect.element(question).toHaveTextContent(/«Зима» завершится сразу/)
  await question.getByRole('button', { name: 'Отмена' }).click()
  await expect.element(question).not.toBeInTheDocument()
  // Cancelling must leave no write behind; the same button then asks again.
  expect(sent).toEqual([])
  await button('Активировать').click()
  await question.getByRole('button', { name: 'Активировать' }).click()
  await expect.poll(() => sent).toEqual([expect.stringMatching(/\/activate$/)])
})

// The fixture's period ended on 2025-03-30, so the question has to name both consequences: the
// running program ends, and the draft doesn't take its place.
test('who activates a draft whose period is over learns that the client is left without a program', async () => {
  programs = [{ id: 'running', name: 'Зима', status: 'Active' }]
  await open({ status: 'Draft' })
  await button('Активировать').click()
  const question = page.getByRole('alertdialog')
  await expect.element(question).toHaveTextContent(/«Зима» завершится сразу/)
  await expect.element(question).toHaveTextContent(/останется без активной программы/)
  expect(sent).toEqual([])
})

test('the modes of a program whose split nobody knows stay', async () => {
  const errors: string[] = []
  setErrorToaster((text) => errors.push(text))
  // The cast lets in a split name that has no id. Without an id the settings can't be sent, so an
  // error is told and no write goes out.
  await open({ split: 'Full body' as SplitName })
  await choose(FEEDBACK, 'Числа RPE/RIR')
  await expect.poll(() => errors).toEqual(['Не удалось определить сплит программы'])
  expect(sent).toEqual([])
})

test('free substitution is allowed after a question, and goes on from the new version', async () => {
  const program = await open()
  await button('Разрешить').click()
  const question = page.getByRole('alertdialog', { name: 'Разрешить свободную замену?' })
  await question.getByRole('button', { name: 'Отмена' }).click()
  await expect.element(question).not.toBeInTheDocument()
  await button('Разрешить').click()
  await question.getByRole('button', { name: 'Разрешить' }).click()
  await expect.element(page.getByText('Свободная замена разрешена')).toBeVisible()

  // Plays the service's part after the first write. The header now offers the opposite action, and
  // the next write has to carry version 5 instead of 4.
  Object.assign(program, { allowClientAdHocSubstitutions: true, concurrencyVersion: 5 })
  await button('Запретить').click()
  await expect.element(page.getByText('Свободная замена запрещена')).toBeVisible()
  expect(sent).toEqual([
    { allowClientAdHocSubstitutions: true, concurrencyVersion: 4 },
    { allowClientAdHocSubstitutions: false, concurrencyVersion: 5 },
  ])
})

// Starts from an allowed substitution, because forbidding it asks no question. A conflict (409)
// has a text of its own, exactly one error is told, and the button works again afterwards.
test.each([
  [409, 'Программа уже изменилась. Настройки обновлены — повторите действие.'],
  [500, 'Не удалось изменить настройку'],
])('a change of free substitution answered with %i can be repeated', async (status, text) => {
  const tell = vi.fn<(text: string) => void>()
  setErrorToaster(tell)
  answer = new Response(null, { status })
  await open({ allowClientAdHocSubstitutions: true })
  await button('Запретить').click()
  await expect.poll(() => tell.mock.calls).toEqual([[text]])
  await expect.element(button('Запретить')).toBeEnabled()
})

test.each<[string, Partial<AssignedProgram>]>([
  ['a completed program', { status: 'Completed' }],
  ['a program without a version', { concurrencyVersion: undefined }],
])('free substitution is settled for %s', async (_, changes) => {
  await open(changes)
  await expect.element(button('Разрешить')).toBeDisabled()
})
