/*
 * Measures the longest task on a slowed phone screen over a full food diary: while an entry is
 * dragged through it, while a dialog above it closes, and while a food is typed into the search.
 * The day is filled through the service first. The three pieces of work share one page and run in
 * this order, with the loading and opening between them left out of the figures.
 */
import { request, type BrowserContext, type Page } from '@playwright/test'

import type { CatalogItem, FoodSearchPage } from '@/domain/food'
import type { DiaryDay } from '@/domain/foodDiary'

import { Session } from '../../journeys/support/session'
import { startTouch } from '../../journeys/support/touch'
import { findLongTask } from './longTask'
import type { Measurement } from './outbox'

const ENTRIES = 60
const SLOWDOWN = 4

export async function fillDay(client: Session): Promise<void> {
  const found = await client.get(`my/food/search?q=${encodeURIComponent('творог')}`)
  const { items }: FoodSearchPage<CatalogItem> = await found.json()
  const today = new Date().toISOString().slice(0, 10)
  const day: DiaryDay = await (await client.get(`my/food-diary/day/${today}`)).json()
  // Goes on from the entries that the day already has, so a repeated call adds nothing once there
  // are 60. Index 5 gives an amount of 105 and meal type 2.
  for (let index = day.entries.length; index < ENTRIES; index += 1) {
    await client.post('my/food-diary/entries', {
      catalogItemId: items[0]?.catalogItemId,
      amount: 100 + index,
      mealTypeId: 1 + (index % 4),
      consumedAt: new Date().toISOString(),
    })
  }
}

/** Drags the first meal below the screen's lower edge until the page has scrolled to its end. */
async function dragToEnd(page: Page): Promise<void> {
  const entry = await page.locator('[data-entry-id] h4').first().boundingBox()
  if (!entry) throw new Error('There is no entry')
  const from = { x: entry.x + 10, y: entry.y + 5 }
  // At 760 of the 844 px of the emulated screen, the finger stays near the lower edge, and the
  // page scrolls while it is held there.
  const edge = { x: from.x, y: 760 }
  const finger = await startTouch(page)
  await finger.down(from)
  // The hint shows that the entry has been picked up; a move before it would come too early for
  // the drag.
  await page.getByText('Перенесите в нужный приём пищи').waitFor()
  await finger.move(from, edge, 30)
  // The scrolling element is main and not the window. The 1 px allows for fractional positions.
  await page.waitForFunction(() => {
    const main = document.querySelector('main')
    return main && main.scrollTop + main.clientHeight >= main.scrollHeight - 1
  })
  // Moves back up from the edge before letting go, so that the entry is dropped on a meal, which
  // the message then confirms to be the snack.
  await finger.move(edge, { x: from.x, y: 300 }, 30)
  await finger.up()
  await page.getByText('Перенесено: перекус').waitFor()
}

/** The context must be signed in as this client. */
export async function measureFoodDiary(
  context: BrowserContext,
  origin: string,
  email: string,
): Promise<Measurement[]> {
  const requests = await request.newContext()
  await fillDay((await Session.start(requests, email, origin)).secondVersion)
  await requests.dispose()
  const page = await context.newPage()
  const session = await context.newCDPSession(page)
  const phone = { width: 390, height: 844, deviceScaleFactor: 1, mobile: true }
  // The context comes from the caller, so the phone is emulated through the session of this page
  // and leaves the context's other pages as they are.
  await session.send('Emulation.setDeviceMetricsOverride', phone)
  await session.send('Emulation.setTouchEmulationEnabled', { enabled: true })
  await page.goto(`${origin}/c/nutrition`)
  await page
    .locator('[data-entry-id]')
    .nth(ENTRIES - 1)
    .waitFor()
  await page.waitForLoadState('networkidle')
  await session.send('Emulation.setCPUThrottlingRate', { rate: SLOWDOWN })

  const dragging = await findLongTask(page, () => dragToEnd(page))

  const amount = page.getByRole('dialog', { name: 'Изменить количество' })
  await page.getByRole('button', { name: 'Изменить количество' }).first().click()
  await amount.waitFor()
  // Lets the work of opening the dialog end, so that it is not counted as part of closing it.
  await page.waitForTimeout(1000)
  const closing = await findLongTask(page, async () => {
    await amount.getByRole('button', { name: 'Отмена' }).click()
    await amount.waitFor({ state: 'detached' })
  })

  await page.getByRole('button', { name: 'Добавить в завтрак' }).click()
  const search = page.getByRole('searchbox')
  await search.pressSequentially('тв')
  await page.locator('[data-food]').first().waitFor()
  await page.waitForTimeout(1000)
  // The first two letters were typed before, so results are already on the screen and these four
  // letters change an existing list.
  const typing = await findLongTask(page, () => search.pressSequentially('орог', { delay: 600 }))

  const diary = `a diary of ${ENTRIES} entries, slowed ×${SLOWDOWN}`
  return [
    { name: `carrying an entry through ${diary}: long task, ms`, value: dragging },
    { name: `closing a dialog over ${diary}: long task, ms`, value: closing },
    { name: `typing into the food search over ${diary}: long task, ms`, value: typing },
  ]
}
