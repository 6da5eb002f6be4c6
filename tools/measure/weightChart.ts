/*
 * Measures the longest task while a finger is drawn across the weight chart on a phone-sized,
 * slowed page. The chart gets two years of generated weighings in place of the service's answer,
 * so each run draws the same curve.
 */
import type { BrowserContext } from '@playwright/test'

import { startTouch } from '../../journeys/support/touch'
import { findLongTask } from './longTask'
import type { Measurement } from './outbox'

const SLOWDOWN = 4
const MOVES = 120

const twoYears = Array.from({ length: 730 }, (_, day) => {
  // Date.UTC carries surplus days over: day 31 becomes 1 February.
  const recordedDate = new Date(Date.UTC(2025, 0, 1 + day)).toISOString().slice(0, 10)
  // A slow decline with a daily ripple, rounded to tenths. Day 0 gives exactly 70, which the
  // chart's name below relies on, and day 1 gives 70.5.
  const weight = Math.round((70 - day / 90 + Math.sin(day * 1.7) / 2) * 10) / 10
  return { id: recordedDate, weight, recordedDate, createdOnUtc: `${recordedDate}T05:00:00Z` }
})

/** The context must be signed in as a client. */
export async function measureWeightChart(
  context: BrowserContext,
  origin: string,
): Promise<Measurement[]> {
  await context.route('**/my/body-weights', (route) => route.fulfill({ json: twoYears }))
  const page = await context.newPage()
  await page.setViewportSize({ width: 390, height: 844 })
  const session = await context.newCDPSession(page)
  await session.send('Emulation.setTouchEmulationEnabled', { enabled: true })
  await session.send('Emulation.setCPUThrottlingRate', { rate: SLOWDOWN })
  await page.goto(`${origin}/c/progress`)
  const chart = page.getByRole('img', { name: 'График веса: 1 янв 2025 70 кг' })
  await chart.scrollIntoViewIfNeeded()
  await page.waitForLoadState('networkidle')
  const box = await chart.boundingBox()
  if (!box) throw new Error('The chart is not shown')

  // The finger starts at the left edge at half height and crosses the full width in 120 steps.
  const start = { x: box.x, y: box.y + box.height / 2 }
  const finger = await startTouch(page)
  const value = await findLongTask(page, async () => {
    await finger.down(start)
    await finger.move(start, { x: box.x + box.width, y: start.y }, MOVES)
    await finger.up()
  })
  // Fails if the touch has missed the chart, as nothing would be measured then.
  await chart.locator('text', { hasText: 'кг' }).waitFor()
  const name = `a finger along ${twoYears.length} weighings, slowed ×${SLOWDOWN}: long task, ms`
  return [{ name, value }]
}
