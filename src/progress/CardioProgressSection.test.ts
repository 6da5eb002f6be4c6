/*
 * Renders the cardio section in a browser against a fake service and checks unmeasured values,
 * loading another exercise, and failures. The service looks up its answers in a shared object at
 * each request, so a test can change them before or after rendering. Replaced answers stay for the
 * tests after it, which makes their order matter.
 */
import { VueQueryPlugin } from '@tanstack/vue-query'
import { beforeEach, expect, test } from 'vitest'
import { render } from 'vitest-browser-vue'
import { page } from 'vitest/browser'

import { createAppQueryClient } from '@/core/queryClient'
import type { CardioProgress } from '@/domain/exerciseProgress'
import { startFakeService } from '@/testing/fakeService'

import CardioProgressSection from './CardioProgressSection.vue'

/**
 * Builds one week for each heart rate, with null for no measurement. The index is the last digit
 * of the date, so up to ten values give valid days: 2026-04-10, 2026-04-11 and so on.
 */
const track = (...heartRates: (number | null)[]): CardioProgress => ({
  dataPoints: heartRates.map((avgHeartRate, index) => ({
    weekStart: `2026-04-1${index}`,
    totalDurationSeconds: 7199,
    totalDistanceMeters: 4200,
    avgHeartRate,
  })),
  hasHeartRateData: heartRates.some(Boolean),
})

const records = {
  longestSessionDurationSeconds: 3720,
  longestSessionDistanceMeters: 4200,
  longestSetDurationSeconds: 1500,
  longestSetDistanceMeters: 0,
}

const exercises = [
  { exerciseId: 'run', exerciseName: 'Бег' },
  { exerciseId: 'rope', exerciseName: 'Скакалка' },
]

/**
 * Functions and not values, so that each request gets the answer that is current at that moment.
 */
const answers = {
  exercises: (): unknown => exercises,
  run: (): unknown => track(150, null, 140),
  rope: (): unknown => track(null, null),
}

/**
 * A new query client each time keeps cached answers of one test out of the next.
 */
const open = () =>
  render(CardioProgressSection, {
    props: { mode: 'client-self' },
    global: { plugins: [[VueQueryPlugin, { queryClient: createAppQueryClient() }]] },
  })

const tab = (name: string) => page.getByRole('tab', { name })
const chart = page.getByRole('img')

beforeEach(async () => {
  await page.viewport(390, 844)
  // The order of the checks matters: records are answered before the exercise is looked at, and
  // whatever is left gets a track, that of "rope" unless the address names "run".
  await startFakeService(({ url }) => {
    if (url.includes('/exercises')) return answers.exercises()
    if (url.includes('/records')) return records
    return url.includes('exerciseId=run') ? answers.run() : answers.rope()
  })
})

async function choose(name: string): Promise<void> {
  await page.getByRole('combobox').click()
  await page.getByRole('option', { name }).click()
}

test('what was not measured is no 0: no pulse, no distance', async () => {
  await open()
  await expect.element(page.getByText('Максимум за сет')).toBeVisible()
  const records = page.getByRole('definition').elements()
  // 3720 s is 1 h 2 min, 4200 m is 4.2 km and 1500 s is 25 min. The distance of 0 shows a dash.
  expect(records.map(({ textContent }) => textContent)).toEqual(['1ч 2мин', '4.2 км', '25мин', '—'])
  await tab('Ср. пульс').click()
  // One M and one L mean a single segment from the first week to the third, passing by the week
  // without a pulse.
  expect(chart.element().querySelector('path[stroke-width="2.5"]')?.getAttribute('d')).toMatch(
    /^M56,\S+ L\S+$/,
  )
  // Hovers the middle of the chart, where the second of three weeks lies; its pulse is null, so
  // the readout is a dash.
  await chart.hover()
  expect(chart.element().lastElementChild?.textContent?.trim()).toBe('—')

  await choose('Скакалка')
  // This exercise has no pulse at all, so the pulse tab that was selected disappears and the
  // selection falls back to the duration.
  await expect.element(tab('Длительность')).toHaveAttribute('aria-selected', 'true')
  await expect.element(tab('Ср. пульс')).not.toBeInTheDocument()
  await chart.hover()
  // 7199 s is 1 s short of two hours and must round to 2 h 0 min, not to 1 h 60 min.
  expect(chart.element().lastElementChild?.textContent?.trim()).toBe('2ч 0мин')
})

test('the former chart is dimmed while another exercise loads, and goes when that fails', async () => {
  let fail = (): void => undefined
  // The answer is held back until fail is called, which keeps the loading state long enough to be
  // seen.
  answers.rope = () =>
    new Promise((resolve) => {
      fail = () => resolve(new Response(null, { status: 500 }))
    })
  await open()
  await expect.element(chart).toBeVisible()
  await choose('Скакалка')
  // Waits for the busy state before failing, which also means that the request has set fail by
  // then.
  await expect.poll(() => chart.element().closest('[aria-busy=true]')).not.toBeNull()
  fail()
  await expect
    .element(page.getByRole('heading', { name: 'Не удалось загрузить график' }))
    .toBeVisible()
  await expect.element(page.getByRole('button', { name: 'Повторить' })).toBeVisible()
  expect(chart.elements()).toEqual([])
})

test('exercises that could not be read are not said to be missing', async () => {
  // A failed list must offer a retry and not the words for an empty one. After the retry the list
  // is really empty, and those words appear.
  answers.exercises = () => new Response(null, { status: 500 })
  await open()
  await expect.element(page.getByRole('button', { name: 'Повторить' })).toBeVisible()
  expect(page.getByText('Вы ещё не выполняли кардио').elements()).toEqual([])
  answers.exercises = () => []
  await page.getByRole('button', { name: 'Повторить' }).click()
  await expect.element(page.getByText('Вы ещё не выполняли кардио')).toBeVisible()
})
