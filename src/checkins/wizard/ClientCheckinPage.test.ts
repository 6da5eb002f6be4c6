/*
 * Walks a client through the check-in page against a fake service and compares what was sent.
 * Three variables carry the tests: checkin is what the service returns, writes collects the
 * requests that change something, and line holds back their answers. A test that changes checkin
 * or line does so before it calls open, since the page then loads and sends against them.
 */
import { VueQueryPlugin } from '@tanstack/vue-query'
import { createPinia } from 'pinia'
import { beforeEach, expect, test, vi } from 'vitest'
import { render } from 'vitest-browser-vue'
import { page, userEvent } from 'vitest/browser'
import { createMemoryHistory, createRouter } from 'vue-router'

import { markServerHealthy } from '@/core/connectivity'
import { endIdentity } from '@/core/identityChange'
import { createAppQueryClient } from '@/core/queryClient'
import { CheckInMetricType as Type, type Checkin } from '@/domain/checkin'
import { startFakeService } from '@/testing/fakeService'

import ClientCheckinPage from './ClientCheckinPage.vue'

const { keyboard } = userEvent

/**
 * Has no template, data or feedback; tests spread it and add what they need.
 */
const pending: Checkin = {
  id: 'weekly',
  status: 'pending',
  dueDate: '2026-04-20',
  submittedOnUtc: null,
  isOverdue: false,
  submittedLate: false,
  template: null,
  data: null,
  feedback: null,
}

let checkin: Checkin
let writes: [path: string, body: unknown][]
/** The fake service answers writes after this promise has resolved. */
let line: Promise<void>

async function answer(request: Request): Promise<unknown> {
  const path = new URL(request.url).pathname.replace('/api/v1.0/my/check-ins/', '')
  // Any other reading gets an empty list.
  if (request.method === 'GET') return path === 'weekly' ? checkin : []
  const text = await request.text()
  // Recorded before the wait, so a held request already counts. An empty body stays '' instead of
  // failing in JSON.parse.
  writes.push([path, text && JSON.parse(text)])
  await line
  return new Response(null, { status: 204 })
}

beforeEach(async () => {
  checkin = pending
  writes = []
  line = Promise.resolve()
  await startFakeService(answer)
  markServerHealthy()
  // Vitest runs a function returned from beforeEach after the test.
  return () => {
    endIdentity() // also clears the entered values
    vi.unstubAllGlobals()
  }
})

async function open() {
  const router = createRouter({
    history: createMemoryHistory(),
    routes: [
      { path: '/c', name: 'c-home', component: { render: () => '' } },
      { path: '/c/checkin/:checkinId', component: { render: () => '' } },
    ],
  })
  // Awaited, so that the route has its check-in id before the page is rendered.
  await router.push('/c/checkin/weekly')
  const queryClient = createAppQueryClient()
  const { unmount } = await render(ClientCheckinPage, {
    global: { plugins: [createPinia(), router, [VueQueryPlugin, { queryClient }]] },
  })
  return { router, leave: unmount }
}

const button = (name: string) => page.getByRole('button', { name, exact: true })
const question = (label: string) => page.getByRole('heading', { name: label })

test('fields are asked in their order, and left once they hold what they must', async () => {
  const field = (order: number, typeId: number, label: string, required: boolean) => {
    return { id: `field-${order}`, order, typeId, label, required }
  }
  // Listed as 3, 1, 2, 4 but asked by `order`. The field of type 99 is required, yet its step can
  // be left without an answer.
  checkin = {
    ...pending,
    template: {
      fields: [
        field(3, Type.Question, 'Самочувствие', false),
        field(1, Type.Weight, 'Вес', true),
        field(2, Type.Measurements, 'Замеры', true),
        field(4, 99, 'Пульс', true),
      ],
      measurementPointIds: [4, 2],
    },
  }
  const { router } = await open()
  await expect.element(question('Вес')).toBeVisible()
  await expect.element(page.getByText('1 / 4')).toBeVisible()
  // A weight of 0 doesn't satisfy the required field; below, the comma in 62,45 is read as a
  // decimal point.
  await keyboard('0{Enter}')
  await expect.element(button('Далее')).toBeDisabled()
  await keyboard('{Backspace}62,45{Enter}')

  await expect.element(question('Замеры')).toBeVisible()
  await expect.element(button('Далее')).toBeDisabled()
  await keyboard('28,5{Enter}')
  await expect.element(page.getByLabelText('Талия, см')).toHaveFocus()
  // One girth above 0 is enough for the required step, and the 0 is left out of what is sent.
  await keyboard('0{Enter}')
  await expect.element(question('Самочувствие')).toBeVisible()
  // Blanks count as no answer, so `answers` is sent as null.
  await keyboard('  ')
  await button('Далее').click()
  await expect.element(question('Пульс')).toBeVisible()
  await button('Далее').click()

  await expect.element(page.getByText('Обзор', { exact: true })).toBeVisible()
  await button('Отправить').click()
  await vi.waitFor(() => expect(router.currentRoute.value.name).toBe('c-home'))
  expect(writes).toEqual([
    [
      'weekly/submit',
      {
        weight: 62.45,
        measurements: [{ measurementPointId: 4, value: 28.5 }],
        photos: null,
        answers: null,
        videos: null,
      },
    ],
  ])
})

test('measurements without any points are not asked for', async () => {
  const girths = { id: 'girths', order: 1, typeId: Type.Measurements, label: 'Замеры' }
  const sleep = { id: 'sleep', order: 2, typeId: Type.Question, label: 'Сон', required: false }
  checkin = {
    ...pending,
    template: { fields: [{ ...girths, required: false }, sleep], measurementPointIds: [] },
  }
  await open()
  await expect.element(question('Сон')).toBeVisible()
  // The step without points isn't counted either: two fields give one step.
  await expect.element(page.getByText('1 / 1')).toBeVisible()
})

test('without a template the weight alone is sent', async () => {
  const { router } = await open()
  await expect.element(page.getByLabelText('Текущий вес')).toHaveFocus()
  await expect.element(button('Отправить')).toBeDisabled()
  // The unit is dropped, leaving 80.
  await keyboard('80 кг{Enter}')
  await vi.waitFor(() => expect(router.currentRoute.value.name).toBe('c-home'))
  expect(writes).toMatchObject([['weekly/submit', { weight: 80, answers: null }]])
})

test('a missed check-in shows what the trainer answered, and tells that it was seen', async () => {
  const feedback = { text: 'Что помешало?', mediaUrls: [], viewedOnUtc: null }
  const givenOnUtc = '2026-04-21T10:00:00Z'
  checkin = { ...pending, status: 'missed', feedback: { ...feedback, givenOnUtc } }
  await open()
  await expect.element(page.getByText('Пропущен')).toBeVisible()
  await expect.element(page.getByText('Что помешало?')).toBeVisible()
  // An exact match: the service is told once, with no body.
  await vi.waitFor(() => expect(writes).toEqual([['weekly/view-feedback', '']]))
})

test('whoever leaves while it is sent, and comes back, is led home once it has arrived', async () => {
  let release = (): void => undefined
  // The executor runs at once, so `release` already is the resolver when it is called below.
  line = new Promise((resolve) => (release = resolve))
  const { leave } = await open()
  await expect.element(page.getByLabelText('Текущий вес')).toHaveFocus()
  await keyboard('80{Enter}')
  await expect.element(page.getByText('Отправка...')).toBeVisible()
  await leave()
  // This page gets a new Pinia, router and query client, so the sending state has to live outside
  // them.
  const { router } = await open()
  await expect.element(page.getByText('Отправка...')).toBeVisible()
  release()
  await vi.waitFor(() => expect(router.currentRoute.value.name).toBe('c-home'))
  // Coming back doesn't send it a second time.
  expect(writes).toHaveLength(1)
})
