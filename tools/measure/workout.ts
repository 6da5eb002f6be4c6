/*
 * Measures a client's workout from the home page: opening it, typing in a field and completing an
 * exercise. The trainer first activates a program of 12 exercises for today, and the page loads it
 * before the service is made to hang, so everything measured relies on local data. Opening runs at
 * full speed; the processor is slowed only afterwards.
 */
import { request, type BrowserContext, type Page } from '@playwright/test'

import { Session } from '../../journeys/support/session'
import { fillProgram } from './fullProgram'
import { findLongTask } from './longTask'
import type { Measurement } from './outbox'

const TRAINER = 'trainer@palvano.test'
const EXERCISES = 12
const SETS = 5
const SLOWDOWN = 4

/** Waits for the last card, as they are rendered in steps. */
const waitForCards = (page: Page, count: number) =>
  page
    .locator('article')
    .nth(count - 1)
    .waitFor()

/** Measures the time from the click until the exercise is collapsed to one line. */
const watchCompletion = (page: Page) =>
  page.evaluateHandle(() => {
    const answered = new Promise<number>((resolve) => {
      // Capturing on the window starts the observer before the button's own handler changes the
      // page. The time runs from the click's timestamp to the next frame after the first card has
      // lost its inputs.
      window.addEventListener(
        'click',
        ({ timeStamp }) =>
          new MutationObserver((_, changes) => {
            if (document.querySelector('article')?.querySelector('input')) return
            changes.disconnect()
            requestAnimationFrame(() => resolve(performance.now() - timeStamp))
          }).observe(document.body, { childList: true, subtree: true }),
        { once: true, capture: true },
      )
    })
    // Wrapped in an object because evaluateHandle waits for a returned promise, and this one
    // settles only after a click that comes later.
    return { answered }
  })

/** The context must be signed in as this client. */
export async function measureWorkout(
  context: BrowserContext,
  origin: string,
): Promise<Measurement[]> {
  const requests = await request.newContext()
  const trainer = await Session.start(requests, TRAINER, origin)
  const today = new Date()
  const { programId } = await fillProgram(trainer, 'Ковалёва', {
    days: ['Полный'],
    dayOfWeek: today.getDay(),
    startDate: today.toISOString().slice(0, 10),
    exercises: EXERCISES,
    sets: SETS,
  })
  await trainer.post(`programs/${programId}/activate`)
  const page = await context.newPage()
  // Opens a file of the same origin, which gives access to its IndexedDB while the application
  // isn't running and holding the database open.
  await page.goto(`${origin}/favicon.svg`)
  await page.evaluate(() => indexedDB.deleteDatabase('keyval-store')) // contains the previous program
  await page.goto(`${origin}/c`)
  await page.getByRole('heading', { name: 'Полный' }).waitFor()
  await page.waitForLoadState('networkidle')
  // The service stops answering: only data loaded before can be shown.
  await requests.post(`${origin}/_control/outage`, { data: { api: 'hang' } })

  let waited = 0
  const opening = await findLongTask(page, async () => {
    const start = performance.now()
    await page.getByRole('button', { name: 'Начать тренировку' }).click()
    await waitForCards(page, 1)
    // Taken at the first card, while the long task is sought until the twelfth has been rendered.
    waited = performance.now() - start
    await waitForCards(page, EXERCISES)
  })

  const session = await context.newCDPSession(page)
  await session.send('Emulation.setCPUThrottlingRate', { rate: SLOWDOWN })
  const card = page.locator('article').first()
  const field = card.locator('input').first()
  await field.click()
  // Pauses of 300 ms keep the work of one key from merging with that of the next.
  const typing = await findLongTask(page, () => field.pressSequentially('1234', { delay: 300 }))
  // Must be installed before the click, or the click would be missed.
  const completion = await watchCompletion(page)
  await card.locator('footer button').first().click()
  const completed = await completion.evaluate(({ answered }) => answered)

  await requests.post(`${origin}/_control/outage`, { data: { api: false } })
  await requests.dispose()
  const workout = `a workout of ${EXERCISES} exercises with ${SETS} sets`
  return [
    { name: `opening ${workout} from home: long task, ms`, value: opening },
    { name: 'the same, until its cards show, ms', value: waited },
    { name: `typing in it, slowed ×${SLOWDOWN}: long task, ms`, value: typing },
    { name: `from "Выполнено" to its answer, slowed ×${SLOWDOWN}, ms`, value: completed },
  ]
}
