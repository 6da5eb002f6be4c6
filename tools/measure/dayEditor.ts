/*
 * Measures the longest task while a trainer opens a full training day and while a number is typed
 * into it. The client's programs are first replaced by one with two equally full days. The first
 * day is opened without measuring, so that switching to the second leaves out the loading of the
 * page.
 */
import { request, type BrowserContext, type Page } from '@playwright/test'

import { Session } from '../../journeys/support/session'
import { fillProgram } from './fullProgram'
import { findLongTask } from './longTask'
import type { Measurement } from './outbox'

const EXERCISES = 20
const SETS = 5
const SLOWDOWN = 4

/**
 * A day counts as open when its heading and its twentieth exercise are there, so the measured time
 * covers the whole list.
 */
async function openDay(page: Page, name: string): Promise<void> {
  await page.locator('li button', { hasText: name }).click()
  await page.locator('h3', { hasText: name }).waitFor()
  await page
    .locator('article')
    .nth(EXERCISES - 1)
    .waitFor()
}

/** The context must be signed in as this trainer. */
export async function measureDayEditor(
  context: BrowserContext,
  origin: string,
  email: string,
): Promise<Measurement[]> {
  const requests = await request.newContext()
  const { clientId } = await fillProgram(await Session.start(requests, email, origin), 'Гвоздева', {
    days: ['Первый', 'Второй'],
    dayOfWeek: 1,
    startDate: '2030-01-07',
    exercises: EXERCISES,
    sets: SETS,
  })
  await requests.dispose()
  const page = await context.newPage()
  await page.goto(`${origin}/clients/${clientId}/program`)
  await openDay(page, 'Первый')
  await page.waitForLoadState('networkidle')

  const opening = await findLongTask(page, () => openDay(page, 'Второй'))

  await page.locator('article [data-edit]').first().click()
  await page.locator('article input').first().focus()
  const session = await context.newCDPSession(page)
  // Slowed only from here on, so the opening above is measured at full speed.
  await session.send('Emulation.setCPUThrottlingRate', { rate: SLOWDOWN })
  // The pause of 300 ms gives the page time to finish the work of one key before the next.
  const typing = await findLongTask(page, () => page.keyboard.type('1234', { delay: 300 }))

  const day = `${EXERCISES} exercises of ${SETS} sets`
  return [
    { name: `opening a day of ${day}: long task, ms`, value: opening },
    { name: `typing in one of ${day}, slowed ×${SLOWDOWN}: long task, ms`, value: typing },
  ]
}
