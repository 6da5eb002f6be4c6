/*
 * Measures for how long the page is frozen when a trainer with 400 clients moves between pages. It
 * starts a service, fills it with clients and their workouts, signs a new context in, and runs two
 * pieces of work in order on one page. The service is stopped even when a step fails.
 */
import { request, type Browser, type BrowserContext, type Page } from '@playwright/test'

import { startService } from '../../journeys/support/ownService'
import { Session } from '../../journeys/support/session'
import { findFrozenTime } from './longTask'
import type { Measurement } from './outbox'
import { openPage } from './places'
import { addPractice } from './practice'

const TRAINER = 'trainer@palvano.test'
const CLIENTS = 400

/**
 * Goes to the clients and back to the launch page. The last wait keeps the requests made on
 * returning, and the repainting after them, within the measured time.
 */
async function comeBack(page: Page): Promise<void> {
  await openPage(page, '/clients')
  await page.locator('tbody [title]').first().waitFor()
  await openPage(page, '/workout-launch')
  await page.locator('article h2').first().waitFor()
  await page.waitForLoadState('networkidle')
}

async function openAtRisk(page: Page): Promise<void> {
  await openPage(page, '/')
  await page.locator('a[href="/clients/at-risk"]').first().click()
  await page.locator('main section li').first().waitFor()
  await page.waitForLoadState('networkidle')
}

/** On a service of its own, since all clients train four days a week, half of them lately. */
export async function measureBusyPractice(
  browser: Browser,
  signIn: (context: BrowserContext, origin: string, email: string) => Promise<void>,
): Promise<Measurement[]> {
  const { origin, stop } = await startService()
  const requests = await request.newContext()
  try {
    const trainer = await Session.start(requests, TRAINER, origin)
    // Clients with an even index get 8, 7, 5 and 4 days, those with an odd one 5, 4, 2 and 1.
    const trained = (index: number) => [8, 7, 5, 4].map((days) => days - (index % 2 ? 3 : 0))
    await addPractice(trainer, { count: CLIENTS, trained })
    const context = await browser.newContext({ locale: 'ru-RU' })
    await signIn(context, origin, TRAINER)
    const page = await context.newPage()
    await page.goto(`${origin}/workout-launch`)
    // The launch page has to be loaded once before the measurement, since comeBack is about a
    // return to it and not about the first visit.
    await page.locator('article h2').first().waitFor()
    await page.waitForLoadState('networkidle')

    const measurements: Measurement[] = []
    for (const [name, work] of [
      ['coming back to "Запись"', comeBack],
      ['"Клиенты с риском"', openAtRisk],
    ] as const) {
      const value = await findFrozenTime(page, () => work(page))
      measurements.push({ name: `${CLIENTS} busy clients, ${name}: frozen for, ms`, value })
    }
    return measurements
  } finally {
    await requests.dispose()
    await stop()
  }
}
