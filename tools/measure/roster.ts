/*
 * Fills the trainer's practice with 500 clients through the service and measures how long tasks
 * block the client list while it is paged, searched and scrolled. All steps share one page and run
 * in that order, each starting from the state the last one left. Then it points at one client,
 * makes the service hang and times the opening from data that is already loaded. The outage is
 * lifted at the end, as the service outlives this measurement.
 */
import { request, type BrowserContext, type Page } from '@playwright/test'

import { Session } from '../../journeys/support/session'
import { findLongTask } from './longTask'
import type { Measurement } from './outbox'
import { addPractice } from './practice'

const CLIENTS = 500

// Uses attribute selectors, since role queries keep the page as busy as the measured work.
async function turnPages(page: Page): Promise<void> {
  for (const number of [2, 3, 4]) {
    await page.locator(`[aria-label="Страница ${number}"]`).click()
    // Waits for the row expected on the new page, 25 rows to a page from the highest number down:
    // page 2 shows "Новая-475", page 4 "Новая-425".
    await page.locator(`[title$="Новая-${CLIENTS - (number - 1) * 25}"]`).waitFor()
  }
}

async function search(page: Page): Promise<void> {
  await page.locator('main [type="search"]').pressSequentially('новая-1', { delay: 50 })
  // Of the names that contain "новая-1", 199 is the highest number, so its row shows that the
  // filter has been applied.
  await page.locator('[title$="Новая-199"]').waitFor()
  await page.locator('[aria-label="Очистить поиск"]').click()
  await page.locator(`[title$="Новая-${CLIENTS}"]`).waitFor()
}

async function scroll(page: Page): Promise<void> {
  // The wheel acts where the pointer is, so it must be over the table first.
  await page.locator('tbody').hover()
  for (let step = 0; step < 20; step += 1) {
    await page.mouse.wheel(0, 100)
    await page.waitForTimeout(30)
  }
}

/** The context must be signed in as this trainer. */
export async function measureRoster(
  context: BrowserContext,
  origin: string,
  email: string,
): Promise<Measurement[]> {
  const requests = await request.newContext()
  const trainer = await Session.start(requests, email, origin)
  await addPractice(trainer, { count: CLIENTS })
  const page = await context.newPage()
  await page.goto(`${origin}/clients`)
  await page.waitForLoadState('networkidle')

  const measurements: Measurement[] = []
  for (const [name, work] of Object.entries({ paging: turnPages, searching: search, scroll })) {
    const value = await findLongTask(page, () => work(page))
    measurements.push({ name: `${CLIENTS} clients, ${name}: long task, ms`, value })
  }

  await page.locator('main [type="search"]').fill('Ковалёва')
  const client = page.locator('[title="Анна Ковалёва"]')
  await client.hover()
  await page.waitForLoadState('networkidle')
  // The service stops answering: only data loaded before can be shown.
  await requests.post(`${origin}/_control/outage`, { data: { api: 'hang' } })
  // Set inside the callback, since findLongTask returns only the long task.
  let waited = 0
  const value = await findLongTask(page, async () => {
    const start = performance.now()
    await client.click()
    await page.locator('h1', { hasText: 'Анна Ковалёва' }).waitFor()
    await page.locator('[aria-label="Прогресс программы"]').waitFor()
    waited = performance.now() - start
  })
  measurements.push(
    { name: 'opening a client who was pointed at: long task, ms', value },
    { name: 'the same, until header and program show, ms', value: waited },
  )
  await requests.post(`${origin}/_control/outage`, { data: { api: false } })
  await requests.dispose()
  return measurements
}
