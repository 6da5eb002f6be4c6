/*
 * Renders the chart of body measurements and checks the summary row of each body part, then the
 * reading of single dates. Both tests find values by the text and role that the page shows, and
 * the small viewport is set before each one.
 */
import { beforeEach, expect, test } from 'vitest'
import { render } from 'vitest-browser-vue'
import { page } from 'vitest/browser'

import type { MeasurementsEntry } from '@/domain/progress'

import MeasurementsChart from './MeasurementsChart.vue'

/**
 * The first value is part of the id, so two measurements of one day, such as 88 and 881, keep
 * different ids.
 */
const measure = (recordedDate: string, ...points: [id: number, value: number][]) => ({
  id: `${recordedDate}-${points[0]?.[1]}`,
  recordedDate,
  entries: points.map(([measurementPointId, value]) => ({ measurementPointId, value })),
})

const show = (measurements: MeasurementsEntry[]) =>
  render(MeasurementsChart, { props: { measurements } })

const rows = () => page.getByRole('listitem').elements()

beforeEach(() => page.viewport(390, 844))

test('each part of the body has a row with its latest value and its change', async () => {
  // Uses the current year, since the expected dates are written without one.
  const year = new Date().getFullYear()
  await show([
    measure(`${year}-02-10`, [2, 88]), // put right on the same day
    measure(`${year}-02-10`, [2, 881], [12, 30.04]),
    measure(`${year}-01-10`, [12, 30.06], [2, 90]),
    measure(`${year}-01-05`, [1, 100.5]),
  ])
  // The waist goes from 90 to 88, so −2.0; the mistaken 881 of the same day is passed over for the
  // value but still counted among the three. For 12 the change is −0.02, which must read 0.0
  // without a minus. One measurement alone has no change.
  expect(rows().map((row) => row.textContent?.replaceAll(/\s+/g, ' ').trim())).toEqual([
    'Грудь 1 замер5 янв.100.5 смГрафик и история (1)',
    'Талия -2.0 см С 10 янв. по 10 февр.88 смГрафик и история (3)',
    '#12 0.0 см С 10 янв. по 10 февр.30.04 смГрафик и история (2)',
  ])
})

test('a date is read from the chart or from the history, which grows by five', async () => {
  const months = Array.from({ length: 12 }, (_, month) => String(month + 1).padStart(2, '0'))
  // January has 80 and each month one less, so December has 69, the value selected at first.
  await show(months.map((month, index) => measure(`2025-${month}-10`, [2, 80 - index])))
  await page.getByRole('button', { name: 'График и история (12)' }).click()
  const pressed = () => page.getByRole('button', { pressed: true }).element().textContent?.trim()
  expect(pressed()).toContain('69 см')

  const chart = page.getByRole('img', { name: 'График замеров: Талия' })
  // A click near the left edge picks the earliest date.
  await chart.click({ position: { x: 46, y: 100 } })
  await expect.element(page.getByText('80 см').first()).toBeVisible()
  // Five of the twelve rows are shown at first, so the next step adds five and the last one the
  // remaining two. January's row is reached only then.
  await page.getByRole('button', { name: 'Показать ещё (5)' }).click()
  await page.getByRole('button', { name: 'Показать ещё (2)' }).click()
  expect(pressed()).toContain('80 см')
  await page.getByRole('button', { name: '75 см' }).click()
  expect(pressed()).toContain('75 см')
})
