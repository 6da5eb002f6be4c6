/*
 * Measures how long tasks block the workout feed while 4000 generated sessions open and while the
 * list is scrolled to its end. The service is told to answer the feed's path with them, and that
 * answer is removed afterwards. Opening must come before scrolling, since both use the same page.
 */
import type { BrowserContext, Page } from '@playwright/test'

import type { WorkoutFeed, WorkoutFeedSession } from '@/domain/workoutFeed'

import { findLongTask } from './longTask'
import type { Measurement } from './outbox'

const CLIENTS = 300
const SESSIONS = 4000
const DAYS = 30

const DAY = 86_400_000

function createSession(index: number): WorkoutFeedSession {
  // Sessions go round the clients, so session 300 belongs to client 0 again.
  const client = index % CLIENTS
  // Spreads the sessions evenly from today backwards, about 133 a day: index 133 is still today,
  // 134 is yesterday and 3999 is 29 days ago.
  const daysAgo = Math.floor((index * DAYS) / SESSIONS)
  return {
    clientId: `client-${client}`,
    clientName: `Клиент Номер-${client}`,
    avatarUrl: null,
    programId: `program-${client}`,
    programName: 'Верх / Низ: сила и объём — мезоцикл 3',
    trainingDayId: `day-${index}`,
    trainingDayName: 'Верх A',
    recordedDate: new Date(Date.now() - daysAgo * DAY).toISOString().slice(0, 10),
    totalExercises: 6,
    completedExercises: 6 - (index % 3),
    doneCount: 6 - (index % 3),
    skippedCount: index % 3,
    partialCount: 0,
    substitutedCount: index % 2,
    averageRpe: 8.25,
    totalVolume: 4862.5,
    hasDeload: index % 10 === 0,
    deloadReasonId: 1,
    exercises: Array.from({ length: 6 }, () => ({ attachmentCount: index % 4 })),
  }
}

async function scrollToEnd(page: Page): Promise<void> {
  const readRest = () =>
    page.locator('main').evaluate((area) => area.scrollHeight - area.clientHeight - area.scrollTop)
  await page.locator('main').hover()
  // The rest is read anew after each turn of the wheel, as the height may change while rows
  // render. Up to one pixel is accepted, since scroll positions can be fractions.
  while ((await readRest()) > 1) {
    await page.mouse.wheel(0, 1000)
    await page.waitForTimeout(16)
  }
  // The last session has index 3999, so its client is 3999 % 300 = 99.
  await page
    .locator('article', { hasText: `Номер-${(SESSIONS - 1) % CLIENTS}` })
    .last()
    .waitFor()
}

/** The context must be signed in as a trainer. */
export async function measureWorkoutFeed(
  context: BrowserContext,
  origin: string,
): Promise<Measurement[]> {
  const feed: WorkoutFeed = {
    sessions: Array.from({ length: SESSIONS }, (_, i) => createSession(i)),
  }
  const path = '/api/v1.0/workout-feed'
  const page = await context.newPage()
  await page.goto(`${origin}/results`)
  await page.waitForLoadState('networkidle')
  const faults = `${origin}/_control/faults`
  // Set after the page has loaded, so the generated feed arrives with the click on "30 дней".
  await page.request.post(faults, { data: { path, status: 200, body: feed } })
  const open = async () => {
    await page.locator('button', { hasText: '30 дней' }).click()
    await page.locator('article', { hasText: 'Номер-0' }).first().waitFor()
  }
  const measurements: Measurement[] = []
  for (const [name, work] of Object.entries({
    opening: open,
    'to the end': () => scrollToEnd(page),
  })) {
    const value = await findLongTask(page, work)
    measurements.push({ name: `${SESSIONS} sessions, ${name}: long task, ms`, value })
  }
  await page.request.delete(faults)
  return measurements
}
