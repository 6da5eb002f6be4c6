/*
 * Renders the analytics page in a real browser against a fake service and reads its cards as text.
 * The service answers with whatever summary holds at the moment of a request, so a test sets it
 * before openAnalytics and may change it later to make a refetch succeed or fail.
 */
import { VueQueryPlugin } from '@tanstack/vue-query'
import { beforeEach, expect, test } from 'vitest'
import { render } from 'vitest-browser-vue'
import { page } from 'vitest/browser'

import { createAppQueryClient } from '@/core/queryClient'
import { queryKeys } from '@/core/queryKeys'
import type { AnalyticsSummary } from '@/domain/analytics'
import { startFakeService } from '@/testing/fakeService'

import AnalyticsPage from './AnalyticsPage.vue'

const NOBODY = { gainingCount: 0, losingCount: 0, stableCount: 0 }

/**
 * Null stands for a figure that can't be given yet, which the page must tell apart from a count of
 * 0.
 */
const nothingYet: AnalyticsSummary = {
  retention: {
    retention30: null,
    retention60: null,
    retention90: null,
    cohort30Size: 0,
    cohort60Size: 0,
    cohort90Size: 0,
  },
  trainingCompliance: { avgCompletionRate: null, activeProgramCount: 0 },
  weightTrends: { byMeasurements: NOBODY, byAverages: NOBODY },
  checkInCompliance: {
    totalCheckIns: 0,
    compliancePercent: null,
    completedCheckIns: 0,
    missedCheckIns: 0,
  },
  engagement: { totalWorkoutDays: 0, avgWorkoutsPerWeek: null, activeClients: 0 },
}

/** The service's answer; undefined makes the request fail. */
let summary: AnalyticsSummary | undefined

// The callback reads summary anew for each request, so changes within a test take effect on the
// next one.
beforeEach(async () => {
  await startFakeService(() => summary ?? new Response(null, { status: 500 }))
})

/**
 * Each call gets a client with an empty cache, so no figures carry over between tests. It is
 * returned for tests that trigger a refetch.
 */
async function openAnalytics() {
  const queryClient = createAppQueryClient()
  await render(AnalyticsPage, { global: { plugins: [[VueQueryPlugin, { queryClient }]] } })
  return queryClient
}

/**
 * Finds each card through its heading and collapses white space, so that patterns don't depend on
 * the markup. The cards come in page order, which the tests rely on.
 */
const readCards = () =>
  page
    .getByRole('heading', { level: 2 })
    .elements()
    .map((title) => title.closest('[data-slot="card"]')?.textContent?.replace(/\s+/g, ' '))

test('cards without data say what will be there', async () => {
  summary = { ...nothingYet, engagement: { ...nothingYet.engagement, activeClients: 3 } }
  await openAnalytics()
  // readCards looks only once, without retrying, so the loaded page has to be awaited first.
  await expect.element(page.getByText('Недостаточно данных').first()).toBeVisible()
  // Retention misses data for each of its three periods. Weight trends have no null, so they show
  // plain zeros.
  expect(readCards()).toEqual([
    expect.stringMatching(/(Недостаточно данных.*){3}/),
    expect.stringContaining('средний процент выполнения активных программ'),
    expect.stringMatching(/0 ?Набирают|Набирают ?0/),
    expect.stringContaining('процент выполненных чек-инов'),
    expect.stringContaining('среднее число тренировок'),
  ])
})

test('cards show figures in whole numbers and Russian words', async () => {
  // The figures sit at the edges: 104.6 rounds to 105 and exceeds 100 %, and 62.5 rounds up to 63.
  // A cohort of 2 without a rate shows a dash, but an empty cohort shows the text for missing
  // data. Three missed check-ins with a null percentage show 0 %.
  summary = {
    retention: {
      ...nothingYet.retention,
      retention30: 104.6,
      cohort30Size: 18,
      retention60: null,
      cohort60Size: 2,
    },
    trainingCompliance: { avgCompletionRate: 62.5, activeProgramCount: 2 },
    weightTrends: {
      byMeasurements: { gainingCount: 5, losingCount: 9, stableCount: 4 },
      byAverages: { gainingCount: 6, losingCount: 7, stableCount: 1 },
    },
    checkInCompliance: {
      totalCheckIns: 3,
      compliancePercent: null,
      completedCheckIns: 0,
      missedCheckIns: 3,
    },
    engagement: { totalWorkoutDays: 4, avgWorkoutsPerWeek: null, activeClients: 21 },
  }
  await openAnalytics()
  await expect.element(page.getByText('2 активные программы')).toBeVisible()
  expect(readCards()).toEqual([
    expect.stringMatching(/30 дней ?105% ?\(18\).*60 дней ?— ?\(2\).*90 дней ?Недостаточно данных/),
    expect.stringContaining('63%'),
    expect.stringMatching(/5.*9.*4.*двух последних взвешиваний/),
    expect.stringMatching(/0%.*Выполнено \(0\).*Пропущено \(3\)/),
    expect.stringMatching(/— ?тренировок\/нед.*21 активный клиент за 30 дней/),
  ])
  // A share of 0 draws no dot, and one above 100 % no bar beyond its track.
  expect(document.querySelectorAll('circle.stroke-accent')).toHaveLength(1)
  const bar = document.querySelector('[data-slot="progress-indicator"]')
  const track = bar?.parentElement
  expect(bar?.getBoundingClientRect().right).toBe(track?.getBoundingClientRect().right)

  // Only the weight card, third on the page, changes to the other set of counts.
  await page.getByRole('button', { name: 'По средним' }).click()
  expect(readCards()[2]).toMatch(/6.*7.*1.*средних за текущую и прошлую неделю/)
})

test('a failure can be retried, and takes no figures away', async () => {
  summary = undefined
  const queryClient = await openAnalytics()
  await expect.element(page.getByText('Не удалось загрузить аналитику')).toBeVisible()
  summary = nothingYet
  await page.getByRole('button', { name: 'Повторить' }).click()
  await expect.element(page.getByText('Удержание клиентов')).toBeVisible()

  summary = undefined
  // Invalidating matches keys by their beginning and waits for the refetch, which fails here. The
  // figures loaded before must stay, together with a notice that they are a saved version.
  await queryClient.invalidateQueries({ queryKey: queryKeys.analytics.data() })
  await expect.element(page.getByText(/Показана сохранённая версия/)).toBeVisible()
  await expect.element(page.getByText('Удержание клиентов')).toBeVisible()
})
