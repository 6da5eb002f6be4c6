/*
 * Measures the longest task while a trainer opens a client's check-ins of a whole year. The
 * service's answer is stretched on its way to the page, so no check-ins have to be created.
 */
import { request, type BrowserContext } from '@playwright/test'

import type { Checkin } from '@/domain/checkin'

import { findClient } from '../../journeys/support/answers'
import { Session } from '../../journeys/support/session'
import { findLongTask } from './longTask'
import type { Measurement } from './outbox'

const DAYS = 365

/** The context must be signed in as this trainer. */
export async function measureCheckins(
  context: BrowserContext,
  origin: string,
  email: string,
): Promise<Measurement[]> {
  const requests = await request.newContext()
  const clientId = await findClient(await Session.start(requests, email, origin), {
    searchTerm: 'Ковалёва',
  })
  await requests.dispose()
  await context.route('**/check-ins?clientId=*', async (route) => {
    const checkins: Checkin[] = await (await route.fetch()).json()
    // Repeats the real check-ins in turn: with 3 of them, day 4 is a copy of the second. Each copy
    // gets an id of its own, and the link ending in day-364 shows that the list is complete.
    const year = Array.from({ length: DAYS }, (_, day) => ({
      ...checkins[day % checkins.length],
      id: `day-${day}`,
    }))
    await route.fulfill({ json: year })
  })
  const page = await context.newPage()
  await page.goto(`${origin}/clients/${clientId}/overview`)
  await page.waitForLoadState('networkidle')
  const value = await findLongTask(page, async () => {
    await page.locator('a[href$="/checkins"]', { hasText: 'Чек-ины' }).click()
    await page.locator(`a[href$="/day-${DAYS - 1}"]`).waitFor()
  })
  return [{ name: `opening ${DAYS} check-ins of a client: long task, ms`, value }]
}
