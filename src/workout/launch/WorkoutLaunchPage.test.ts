/*
 * Renders the launch page against a fake service and checks the figures at its top and the day it
 * selects. The first test covers a failed and an empty list, the second a client whose date
 * differs from the trainer's.
 */
import { VueQueryPlugin } from '@tanstack/vue-query'
import { createPinia } from 'pinia'
import { expect, onTestFinished, test, vi } from 'vitest'
import { render } from 'vitest-browser-vue'
import { page } from 'vitest/browser'
import { createMemoryHistory, createRouter } from 'vue-router'

import { createAppQueryClient } from '@/core/queryClient'
import { startFakeService } from '@/testing/fakeService'
import { travelTo } from '@/testing/travel'

import WorkoutLaunchPage from './WorkoutLaunchPage.vue'

async function openPage() {
  const queryClient = createAppQueryClient()
  const routes = [{ path: '/', component: WorkoutLaunchPage }]
  const router = createRouter({ history: createMemoryHistory(), routes })
  await render(WorkoutLaunchPage, {
    global: { plugins: [createPinia(), router, [VueQueryPlugin, { queryClient }]] },
  })
}

// A dash means that the number is unknown, a zero that there is nobody; a failure must not look
// like an empty list.
test.each([
  ['a list that can not be loaded', '—', () => new Response(null, { status: 500 })],
  ['nobody to record', '0', () => ({ clients: [] })],
])('%s counts %s', async (_, figure, answer) => {
  await startFakeService(answer)
  await openPage()
  // The figures are read only once, so the message has to appear first.
  await expect.element(page.getByText(/Не удалось загрузить список|Нет активных/)).toBeVisible()
  const figures = page.getByRole('definition').elements()
  expect(figures.map(({ textContent }) => textContent)).toEqual([figure, figure, figure])
})

test('a workout that goes on where the client lives is offered also where it is the next day', async () => {
  // Only `Date` is faked, so the timers that rendering and polling rely on keep running.
  vi.useFakeTimers({ now: new Date('2026-04-16T23:30+03:00'), toFake: ['Date'] })
  onTestFinished(() => void vi.useRealTimers())
  // 23:30 in Moscow on the 16th is already 04:30 on the 17th here.
  await travelTo('Asia/Makassar')
  const toDay = (id: string, name: string) => ({
    id,
    name,
    exercises: [{ id: `${id} press` }, { id: `${id} row` }],
    totalExerciseCount: 2,
    dayOfWeek: 1,
  })
  // One of the two exercises is recorded on the client's today, so the day is begun but not
  // finished: 1/2.
  const results = [
    { exerciseEntryId: 'upper press', recordedDate: '2026-04-16', status: 'Completed', sets: [] },
  ]
  // The program's next day is "lower", so "upper" can be selected only because it has begun.
  const anna = {
    clientId: 'anna',
    clientName: 'Анна',
    nextDayId: 'lower',
    program: {
      id: 'spring',
      name: 'Весна',
      trainingDays: [toDay('upper', 'Верх'), toDay('lower', 'Низ')],
    },
    resultsByDay: [{ dayId: 'upper', results }],
  }
  // Each other request gets the same object, which brings the client's time zone.
  await startFakeService(({ url }) =>
    url.endsWith('/workout-launch')
      ? { clients: [anna] }
      : { items: [], fullName: 'Анна', timeZoneId: 'Europe/Moscow' },
  )
  await openPage()
  await expect
    .element(page.getByRole('button', { name: /^Верх/ }))
    .toHaveAttribute('aria-pressed', 'true')
  await expect.element(page.getByText('1/2')).toBeVisible()
})
