/*
 * Measures how far pages shift while nobody touches them, with the API slowed down so that late
 * answers show. watchShifts is installed before a page loads and gathers the shifts in
 * window.shifts; expectStill waits for the page to settle, then adds them up. Each page is
 * measured on a first visit and again after a reload.
 */
import type { Page } from '@playwright/test'

import { expect, test } from './support/journey'
import { signIn } from './support/signIn'

declare global {
  interface Window {
    shifts: { value: number; moved: string[] }[]
  }
}

/** Runs in the page, and records what moves although nobody has pressed anything. */
function watchShifts(): void {
  // Each load starts a new list, so visits are not added together.
  window.shifts = []
  new PerformanceObserver((list) => {
    for (const entry of list.getEntries()) {
      const { value, hadRecentInput, sources } = entry as PerformanceEntry & {
        value: number
        hadRecentInput: boolean
        sources: { node?: Node | null }[]
      }
      // A node that has since been removed arrives as null and is recorded as an empty text.
      const moved = sources.map(({ node }) => node?.textContent?.trim().slice(0, 40) ?? '')
      if (!hadRecentInput) window.shifts.push({ value, moved })
    }
  }).observe({ type: 'layout-shift', buffered: true })
}

const LIMIT = 0.02

/** Long enough to show a page that waits for a clock instead of for its answers. */
const SLOW_LINE = { path: '/api/*', delayMs: 1100 }

async function expectStill(page: Page, visit: string): Promise<void> {
  await page.locator('main h1').waitFor()
  await page.waitForLoadState('networkidle')
  const shifts = await page.evaluate(() => window.shifts)
  const sum = shifts.reduce((total, { value }) => total + value, 0)
  // Shifts of 0.015 and 0.01 pass singly but fail together at 0.025. A soft failure lets the
  // remaining visits be measured too.
  expect.soft(sum, `${visit}: ${JSON.stringify(shifts)}`).toBeLessThan(LIMIT)
}

for (const name of ['trainer', 'client']) {
  test(`nothing moves by itself on the start page of a ${name}`, async ({ page, request }) => {
    await page.addInitScript(watchShifts)
    await request.post('/_control/faults', { data: SLOW_LINE })
    await signIn(page, `${name}@palvano.test`)
    await expectStill(page, 'first visit')
    await page.reload()
    await expectStill(page, 'next visit')
  })
}

test("nothing moves by itself in the library and on an invited client's card", async ({
  page,
  request,
}) => {
  await signIn(page, 'trainer@palvano.test')
  await page.goto('/clients?search=Жанна')
  // Looked up before the slowdown and the observer are in place, so the search itself is neither
  // delayed nor measured.
  const card = await page.getByRole('link', { name: 'Жанна' }).first().getAttribute('href')
  await request.post('/_control/faults', { data: SLOW_LINE })
  await page.addInitScript(watchShifts)
  for (const path of ['/exercises', String(card)]) {
    await page.goto(path)
    await expectStill(page, `${path}, first visit`)
    await page.reload()
    await expectStill(page, `${path}, next visit`)
  }
})
