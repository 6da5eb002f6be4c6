/*
 * Renders the week's heatmap and the history of targets from fixed data and compares the texts a
 * user gets. Dates and numbers are expected in Russian format, and the week crosses the turn of
 * the year.
 */
import { expect, test } from 'vitest'
import { render } from 'vitest-browser-vue'
import { page } from 'vitest/browser'

import type { AdherenceDay, TargetHistoryEntry } from '@/domain/foodAdherence'

import AdherenceHeatmap from './AdherenceHeatmap.vue'
import TargetHistoryList from './TargetHistoryList.vue'

const day = (date: string, totalCalories: number, rest: Partial<AdherenceDay> = {}) => ({
  date,
  entriesCount: 3,
  hasDayTotal: false,
  totalCalories,
  targetCalories: 2000,
  ...rest,
})

/**
 * Runs of white space become one plain space, and texts of neighbouring elements join without a
 * gap: '281 70085%' is the 28th, 1 700 kcal and 85%.
 */
const listTexts = (role: 'img' | 'listitem') =>
  page
    .getByRole(role)
    .elements()
    .map(({ textContent }) => textContent?.replaceAll(/\s+/g, ' ').trim())

test('The week tells each day’s calories and how close they came', async () => {
  // 1699.6 of 2000 kcal gives 85% and 1864.6 gives 93%. A day total counts even without entries, a
  // day with neither shows a dot, and a missing target a dash. 31 December is not given and gets
  // no cell.
  await render(AdherenceHeatmap, {
    props: {
      days: [
        day('2026-12-28', 1699.6),
        day('2026-12-29', 1864.6, { entriesCount: 0, hasDayTotal: true }),
        day('2026-12-30', 0, { entriesCount: 0 }),
        day('2027-01-01', 1500, { targetCalories: null }),
      ],
    },
  })
  await expect.element(page.getByText('28 дек. — 1 янв. · ккал')).toBeVisible()
  expect(listTexts('img')).toEqual(['281 70085%', '291 86593%', '30·', '11 500—'])
  const cells = page.getByRole('img').elements()
  expect(cells.map((cell) => cell.ariaLabel)).toEqual([
    '28 дек.: 1700 ккал, 85% от цели',
    '29 дек.: 1865 ккал, 93% от цели',
    '30 дек.: нет записей',
    '1 янв.: 1500 ккал, — от цели',
  ])
})

test('The history tells from when until when each target was valid, and why', async () => {
  const targets = { calories: 1900, protein: 172.5, fat: 65, carbs: 170 }
  // An `effectiveUntil` of null marks the current target.
  const entries: TargetHistoryEntry[] = [
    { ...targets, effectiveFrom: '2026-03-02', effectiveUntil: null, changeReason: null },
    {
      ...targets,
      effectiveFrom: '2026-01-12',
      effectiveUntil: '2026-03-02',
      changeReason: 'Старт',
    },
  ]
  await render(TargetHistoryList, { props: { entries } })
  expect(listTexts('listitem')).toEqual([
    '2 мар. 2026 г. текущая сейчас 1900 ккал · Б 172,5 · Ж 65 · У 170',
    '12 янв. 2026 г. → 2 мар. 2026 г.1900 ккал · Б 172,5 · Ж 65 · У 170«Старт»',
  ])
})
