/*
 * Checks the dialogs that create a program: the start date and name they suggest, when they can be
 * submitted, and what happens when the answer to a creation is lost. The fake service looks up
 * each request in `answers` by method and path, so a test can replace one answer even while a
 * dialog is open. POST bodies are collected in `sent`, and `created` notes the ids that a dialog
 * reports. Today is passed in as a fixed date, which keeps the expected dates independent of the
 * clock.
 */
import { VueQueryPlugin } from '@tanstack/vue-query'
import { beforeEach, expect, test, vi } from 'vitest'
import { render } from 'vitest-browser-vue'
import { page } from 'vitest/browser'

import { createAppQueryClient } from '@/core/queryClient'
import type { AssignedProgram } from '@/domain/program'
import { startFakeService } from '@/testing/fakeService'

import { strength } from '../program.fixture'
import CreateProgramDialog from './CreateProgramDialog.vue'
import NextMesocycleDialog from './NextMesocycleDialog.vue'

/**
 * An entry of the program list, with its dates at the top level besides the fixture's `duration`.
 * It ended before the 9 May that the tests take for today.
 */
const summary = (id: string) => ({
  ...strength,
  id,
  startDate: '2025-02-03',
  endDate: '2025-03-30',
})
const template = { id: 'template', name: 'Сушка', split: 'Custom', trainingDayCount: 3 }
/**
 * Anna is the client being served and Demo is a demo client, so Boris and Vera remain as the two
 * sources to copy from.
 */
const clients = [
  { id: 'anna', fullName: 'Анна' },
  { id: 'demo', fullName: 'Демо', isDemo: true },
  { id: 'boris', fullName: 'Борис', activeProgramStatus: 'Draft' },
  { id: 'vera', fullName: 'Вера' },
]

/** The service's answers by method and path. */
let answers: Record<string, () => unknown>
let sent: unknown[]
const created = vi.fn<(id: string) => void>()

beforeEach(async () => {
  await page.viewport(1280, 900)
  sent = []
  answers = {
    'GET templates': () => ({ items: [template], totalCount: 1 }),
    'GET clients': () => ({ items: clients, totalCount: clients.length }),
    'GET programs': () => [summary('old')],
    'POST programs/copy-from-program': () => 'copy',
  }
  await startFakeService(async (request) => {
    // Keeps what stands between the API prefix and the query string, so `/api/v1.0/programs?x=1`
    // becomes `programs`.
    const [path = ''] = (request.url.split('/api/v1.0/')[1] ?? '').split('?')
    if (request.method === 'POST') sent.push(await request.json())
    // A request without an entry in `answers` yields undefined instead of failing here.
    return answers[`${request.method} ${path}`]?.()
  })
  return () => vi.unstubAllGlobals()
})

/**
 * A new query client for each mount keeps cached lists from passing between tests.
 */
const plug = (): { global: { plugins: [[typeof VueQueryPlugin, object]] } } => ({
  global: { plugins: [[VueQueryPlugin, { queryClient: createAppQueryClient() }]] },
})
const props = { clientId: 'anna', today: '2025-05-09', open: true, onCreated: created }
const button = (name: string | RegExp) => page.getByRole('button', { name })
const tab = (name: string) => page.getByRole('tab', { name })

// An end on 1 June leads to a start on 2 June. The day after 30 March has already passed on 9 May,
// so today is taken, as it is when the end is empty. An empty name leaves the suggested title
// without its first part.
test.each<[string, Partial<AssignedProgram>, string, string]>([
  [
    'follows the program before',
    { duration: { startDate: '2025-04-07', endDate: '2025-06-01', weeks: 8 } },
    '2 июн. 2025 г.',
    'Сила — следующий мезоцикл',
  ],
  ['begins today after one from long ago', {}, '9 мая 2025 г.', 'Сила — следующий мезоцикл'],
  [
    'begins today after one without an end',
    { name: '', duration: { startDate: '2025-02-03', endDate: '', weeks: 8 } },
    '9 мая 2025 г.',
    'Следующий мезоцикл',
  ],
])('the next mesocycle %s', async (_, changes, date, name) => {
  const program = { ...strength, ...changes }
  await render(NextMesocycleDialog, { props: { ...props, program }, ...plug() })
  await expect.element(button('Дата начала')).toHaveTextContent(date)
  await tab('С нуля').click()
  await expect.element(page.getByLabelText('Название программы')).toHaveValue(name)
  await expect.element(button('Верх / Низ')).toHaveAttribute('aria-pressed', 'true')

  const weeks = page.getByLabelText('Длительность')
  // Reads the button once, right after typing, without waiting for a state to come.
  const isReady = async (typed: string) => {
    await weeks.fill(typed)
    return !button('Создать с нуля').element().matches(':disabled')
  }
  // A length of 1 to 52 weeks is accepted, both ends included; 0, 53 and an empty field are not.
  const readiness = []
  for (const typed of ['0', '1', '52', '53', '']) readiness.push(await isReady(typed))
  expect(readiness).toEqual([false, true, true, false, false])
})

test('a program is copied from somebody else, once it is chosen among theirs', async () => {
  await render(CreateProgramDialog, { props, ...plug() })
  await tab('Другой клиент').click()
  const sources = page.getByRole('group', { name: 'Клиент-источник' }).getByRole('listitem')
  await expect.element(sources.first()).toHaveTextContent('Борис')
  expect(sources.elements()).toHaveLength(2)

  await button('Борис').click()
  await button('Сила').click()
  await page.getByLabelText('Название новой программы').fill(' Сила Анны ')
  await expect.element(button('Скопировать')).toBeEnabled()
  // Changing the source client drops the chosen program, so copying is blocked until one of the
  // new client's programs is picked.
  await button('Вера').click()
  await expect.element(button('Скопировать')).toBeDisabled()
  await button('Сила').click()
  await button('Скопировать').click()
  // The name arrives without the spaces typed around it. Length and start weren't touched and keep
  // 8 weeks and today.
  const copy = { sourceProgramId: 'old', targetClientId: 'anna', name: 'Сила Анны' }
  await expect.poll(() => sent).toEqual([{ ...copy, weeks: 8, startDate: '2025-05-09' }])
})

test('nobody is led to templates that are not there', async () => {
  answers['GET templates'] = () => ({ items: [], totalCount: 0 })
  await render(CreateProgramDialog, { props, ...plug() })
  await expect.element(tab('Из шаблона')).toBeDisabled()
})

/**
 * Matches what the test enters: 8 weeks from 9 May end on 3 July, both days included.
 */
const entered = {
  name: 'Сушка',
  split: 'Full Body',
  duration: { startDate: '2025-05-09', endDate: '2025-07-03', weeks: 8 },
  trainingDays: [],
}

// A program that turns up after a lost answer is reported only if its name and length match what
// was sent. Otherwise nothing is reported, and the form can be submitted again.
test.each<[string, object, string[][]]>([
  ['the one that was sent', entered, [['new']]],
  ['one with another name', { ...entered, name: 'Сила' }, []],
  ['one of another length', { ...entered, duration: { ...entered.duration, weeks: 4 } }, []],
])('after a lost answer, a new program counts if it is %s', async (_, found, expected) => {
  vi.spyOn(console, 'warn').mockReturnValue()
  // The program is added to the list before the error is thrown, as when the service did the work
  // but its answer got lost. The next reading of the list then contains `new`.
  answers['POST programs/from-scratch'] = () => {
    answers['GET programs'] = () => [summary('old'), { ...summary('new'), startDate: '2025-05-09' }]
    throw new TypeError('Failed to fetch')
  }
  answers['GET programs/new'] = () => found
  await render(CreateProgramDialog, { props, ...plug() })
  await page.getByLabelText('Название программы').fill('Сушка')
  await button('Создать').click()
  await expect.element(page.getByRole('dialog')).toBeVisible()
  await expect.element(button('Создать')).toBeEnabled()
  expect(created.mock.calls).toEqual(expected)
})
