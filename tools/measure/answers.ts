/*
 * Measures how soon an answer is painted after a press, in a client's pages at a phone's width and
 * in a trainer's pages and a client's card at a desktop's. The client's records of several years
 * are written through the service before the page opens. Each list of places is then visited in
 * rounds on one page, and the lowest time of each place is kept. The trainer's measurement takes
 * its limit first and returns a function with the same parameters as the client's one.
 */
import { request, type BrowserContext, type Page } from '@playwright/test'

import { findClient } from '../../journeys/support/answers'
import { Session } from '../../journeys/support/session'
import { addDays } from '../../service/dates'
import { fillDay } from './foodDiary'
import type { Measurement } from './outbox'
import {
  cardPlaces,
  clientPlaces,
  leavePopup,
  measurePress,
  openPage,
  trainerPlaces,
  type Place,
} from './places'

const ROUNDS = 4
const SLOWDOWN = 4
const YEARS = 5

/** Visits all places several times. The first round only warms up the caches. */
async function measurePlaces(page: Page, places: Place[], limit: number): Promise<Measurement[]> {
  const session = await page.context().newCDPSession(page)
  const times = new Map<string, number[]>(places.map(({ name }) => [name, []]))
  for (let round = 0; round <= ROUNDS; round += 1) {
    for (const place of places) {
      if (place.on) await openPage(page, place.on)
      await page.waitForTimeout(round === 0 ? 1000 : 300)
      const time = await measurePress(page, place)
      if (round > 0) times.get(place.name)?.push(time)
      if (place.on) await leavePopup(page)
    }
    // Set at the end of a round, so the warm-up runs at full speed and rounds 1 to 4 are slowed.
    // Setting the same rate again later changes nothing.
    await session.send('Emulation.setCPUThrottlingRate', { rate: SLOWDOWN })
  }
  return [...times].map(([name, values]) => {
    const value = Math.min(...values) // higher times are caused by other load on the machine
    if (value > limit) {
      console.error(`${name} is painted later than ${limit} ms after the press.`)
      process.exitCode = 1
    }
    return { name: `from the press to ${name}, slowed ×${SLOWDOWN}: ms`, value }
  })
}

/** Records daily weighings of several years, and a full day in the food diary. */
async function fillYears(client: Session): Promise<void> {
  const today = new Date().toISOString().slice(0, 10)
  // Goes back from yesterday to 1,824 days ago, so today gets no weighing.
  for (let day = 1; day < YEARS * 365; day += 1) {
    // The weight is 1 kg lower for each 90 days back, with a wave of up to 0.5 kg, rounded to 0.1
    // kg. For day 90 it is 70 - 1 + 0.40, which gives 69.4.
    const weight = Math.round((70 - day / 90 + Math.sin(day * 1.7) / 2) * 10) / 10
    await client.post('my/body-weights', { recordedDate: addDays(today, -day), weight })
  }
  await fillDay(client.secondVersion)
}

async function openWide(context: BrowserContext, url: string, width: number): Promise<Page> {
  const page = await context.newPage()
  await page.setViewportSize({ width, height: width < 1024 ? 844 : 800 })
  await page.goto(url)
  await page.waitForLoadState('networkidle')
  return page
}

/** The context must be signed in as this client. */
export async function measureClientAnswers(
  context: BrowserContext,
  origin: string,
  email: string,
): Promise<Measurement[]> {
  const requests = await request.newContext()
  await fillYears(await Session.start(requests, email, origin))
  await requests.dispose()
  return measurePlaces(await openWide(context, `${origin}/c`, 390), clientPlaces, 100)
}

/** The context must be signed in as this trainer, whose client must have records of several years. */
export const measureTrainerAnswers =
  (limit: number) =>
  async (context: BrowserContext, origin: string, email: string): Promise<Measurement[]> => {
    const requests = await request.newContext()
    const trainer = await Session.start(requests, email, origin)
    const clientId = await findClient(trainer, { searchTerm: 'Ковалёва' })
    await requests.dispose()
    const page = await openWide(context, origin, 1280)
    const pages = await measurePlaces(page, trainerPlaces, limit)
    // Closed before the card is opened, so that two pages do not compete for the processor during
    // the second list.
    await page.close()
    const card = await openWide(context, `${origin}/clients/${clientId}/overview`, 1280)
    return [...pages, ...(await measurePlaces(card, cardPlaces, limit))]
  }
