/*
 * Measures the longest task while a trainer opens, scrolls and searches a large table in a
 * client's program. The table is made as text with semicolons between cells and uploaded before
 * the measurements. The three pieces of work run in turn on the same page, as scrolling and
 * searching need the grid that opening brings up.
 */
import { request, type BrowserContext, type Page } from '@playwright/test'

import { findClient } from '../../journeys/support/answers'
import { chooseTable, uploadTable } from '../../journeys/support/clientTable'
import { Session } from '../../journeys/support/session'
import { findLongTask } from './longTask'
import type { Measurement } from './outbox'

const ROWS = 5000
const COLUMNS = 30
const TITLE = 'Дневник за годы'

/**
 * Makes 150,000 cells, each with its row and column in the text, so that a wait can look for one
 * particular cell.
 */
const table = Array.from({ length: ROWS }, (_, row) =>
  Array.from({ length: COLUMNS }, (_, column) => `Присед ${row} × ${column}`).join(';'),
).join('\n')

async function scroll(page: Page): Promise<void> {
  // Wheel events go to the element under the pointer, so it has to be over the grid.
  await page.locator('[role="grid"]').hover()
  for (const [sideways, down] of [
    [0, 400],
    [200, 0],
  ] as const) {
    // Twenty turns ask for 8,000 px down in the first pass and 4,000 px sideways in the second.
    for (let step = 0; step < 20; step += 1) {
      await page.mouse.wheel(sideways, down)
      await page.waitForTimeout(30)
    }
  }
}

async function search(page: Page): Promise<void> {
  // This text, 4999 × 29, occurs only in the last cell, so a search in table order finds it at the
  // very end.
  const last = `${ROWS - 1} × ${COLUMNS - 1}`
  await page.locator('[aria-label="Поиск в таблице"]').pressSequentially(last, { delay: 50 })
  await page.locator('[role="gridcell"]', { hasText: last }).waitFor()
}

/** The context must be signed in as this trainer. */
export async function measureClientTable(
  context: BrowserContext,
  origin: string,
  email: string,
): Promise<Measurement[]> {
  const requests = await request.newContext()
  const trainer = await Session.start(requests, email, origin)
  const clientId = await findClient(trainer, { searchTerm: 'Ковалёва' })
  await requests.dispose()
  const page = await context.newPage()
  await page.goto(`${origin}/clients/${clientId}/program`)
  await page.locator('button', { hasText: 'Открыть таблицу' }).click()
  await uploadTable(page, TITLE, table)

  const open = async () => {
    await chooseTable(page, TITLE)
    await page.locator('[role="gridcell"]', { hasText: 'Присед 0 × 0' }).waitFor()
  }
  const measurements: Measurement[] = []
  for (const [name, work] of Object.entries({
    opening: open,
    scrolling: scroll,
    searching: search,
  })) {
    const value = await findLongTask(page, () => work(page))
    measurements.push({
      name: `a table of ${ROWS} × ${COLUMNS} cells, ${name}: long task, ms`,
      value,
    })
  }
  return measurements
}
