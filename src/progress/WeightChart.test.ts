/*
 * Checks in a real browser how the weight chart answers the mouse, how it takes its width from its
 * container, and what stands in its place without data. Hover positions are pixels, so the
 * container's size is fixed before they are used.
 */
import { expect, test } from 'vitest'
import { render } from 'vitest-browser-vue'
import { page, userEvent } from 'vitest/browser'

import type { BodyWeightEntry } from '@/domain/progress'

import WeightChart from './WeightChart.vue'

/**
 * Seven days in a row, just enough for one average over seven weighings.
 */
const week: BodyWeightEntry[] = [71, 70.8, 70.9, 70.4, 70.5, 70.1, 70].map((weight, index) => {
  const recordedDate = `2026-04-0${index + 1}`
  return { id: recordedDate, weight, recordedDate, createdOnUtc: `${recordedDate}T05:00:00Z` }
})

const chart = page.getByRole('img')

test('the mouse reads the nearest weighing, until other ones are shown', async () => {
  await page.viewport(600, 600)
  const screen = await render(WeightChart, { props: { entries: week } })
  const readout = () => chart.element().lastElementChild?.textContent?.trim()
  // The chart has to reach its full width first, or x = 540 would lie outside it.
  await expect.poll(() => chart.element().clientWidth).toBeGreaterThan(500)

  await userEvent.hover(chart, { position: { x: 540, y: 40 } })
  // The seven weights add up to 493.7, and a seventh of that is about 70.5, shown in brackets
  // beside the last weight.
  await expect.poll(readout).toBe('70\u00A0кг (70.5)')
  const box = chart.element().querySelector('rect[rx]')?.getBoundingClientRect()
  // The readout's box stays 8 px inside the right edge, though the point lies close to it.
  expect(chart.element().getBoundingClientRect().right - (box?.right ?? 0)).toBeCloseTo(8, 0)

  // New entries clear the readout. Six weighings have no average, so the next readout has no
  // brackets.
  await screen.rerender({ entries: week.slice(1) })
  expect(chart.element().querySelector('rect[rx]')).toBeNull()
  await userEvent.hover(chart, { position: { x: 2, y: 40 } })
  await expect.poll(readout).toBe('70.8\u00A0кг')
})

test('the drawing is as wide as its place, and never too narrow to read', async () => {
  const screen = await render(WeightChart, { props: { entries: week } })
  const place = screen.container
  // A place of 420 px is filled exactly, while one of 120 px still gets a drawing of 200.
  for (const [width, drawn] of [
    [420, 420],
    [120, 200],
  ]) {
    place.style.width = `${width}px`
    await expect.poll(() => chart.element().getAttribute('width')).toBe(String(drawn))
  }
})

test('without weighings there are words in place of the chart', async () => {
  await render(WeightChart, { props: { entries: [] } })
  await expect.element(page.getByText('Записи веса появятся здесь.')).toBeVisible()
  expect(chart.elements()).toEqual([])
})
