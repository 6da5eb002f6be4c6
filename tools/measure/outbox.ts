/*
 * Measures how long a page is blocked when its outbox takes one more write on top of a thousand,
 * and then when the outbox is sent. The writes are planned from the client's active program,
 * queued while the context is offline and sent once it is online again. The page has to load
 * before the connection is cut, and the second measurement starts from the queue that the first
 * one leaves.
 */
import { request, type BrowserContext, type Page } from '@playwright/test'

import { ExerciseType } from '@/domain/exercise'
import type { AssignedProgram } from '@/domain/program'
import type { MyProgram } from '@/workout/api'

import { buildOutboxPage } from '../../journeys/support/buildOutboxPage'
import type { QueuedWrite } from '../../journeys/support/outboxPage'
import { Session } from '../../journeys/support/session'
import { addDays } from '../../service/dates'

const WRITES = 1000

export interface Measurement {
  name: string
  value: number
}

/** Queued writes of a client who has recorded for months without a connection. */
async function planWrites(client: Session): Promise<QueuedWrite[]> {
  const programs: MyProgram[] = await (await client.get('my/program')).json()
  const active = programs.find(({ status }) => status === 'Active')
  const program: AssignedProgram = await (await client.get(`my/program/${active?.id}`)).json()
  // Flattens the program to pairs of training day and strength exercise, which the writes below go
  // through in turn.
  const entries = program.trainingDays.flatMap(({ id, exercises }) =>
    exercises
      .filter(({ exerciseTypeId }) => exerciseTypeId === ExerciseType.Strength)
      .map((entry) => ({ trainingDayId: id, exerciseEntryId: entry.id })),
  )
  // Makes one write more than WRITES, for the one that is stored while the others wait. The date
  // moves on after each pass through the entries: with 6 entries, index 13 gets the entry at
  // position 1 and the date 2015-01-03. So an entry doesn't meet the same date twice, and the
  // dedupe keys built from both stay distinct.
  return Array.from({ length: WRITES + 1 }, (_, index) => {
    const recordedDate = addDays('2015-01-01', Math.floor(index / entries.length))
    const ids = { programId: program.id, ...entries[index % entries.length] }
    const sets = [1, 2, 3, 4].map((setNumber) => ({
      setNumber,
      weight: 60,
      reps: 8,
      difficulty: 3,
    }))
    // The capture times rise with the index, from about a second ago up to now.
    return {
      path: 'my/workout-results',
      body: { ...ids, recordedDate, status: 1, sets, isDeload: false, deloadReasonId: null },
      dedupeKey: `${ids.exerciseEntryId}|${recordedDate}`,
      capturedAt: new Date(Date.now() - WRITES + index).toISOString(),
    }
  })
}

/** The longest time in milliseconds for which the page was blocked during `work`. */
async function findLongestTask(page: Page, work: () => Promise<unknown>): Promise<number> {
  // Two ports keep a message going round, and each arrival is timed. While a task blocks the page
  // no message gets through, so the widest gap is the longest block: arrivals at 100, 101 and 181
  // ms give 80. The handle keeps the object within reach after `work` ends.
  const watching = await page.evaluateHandle(() => {
    const watch = { longest: 0, isOver: false }
    const { port1, port2 } = new MessageChannel()
    let last = performance.now()
    port1.addEventListener('message', () => {
      const now = performance.now()
      watch.longest = Math.max(watch.longest, now - last)
      last = now
      if (!watch.isOver) port2.postMessage(null)
    })
    port1.start()
    port2.postMessage(null)
    return watch
  })
  await work()
  return watching.evaluate((watch) => {
    // Stops the messages; otherwise they would go on during the next measurement in the same page.
    watch.isOver = true
    return watch.longest
  })
}

/** The context must be signed in as this client. */
export async function measureOutbox(
  context: BrowserContext,
  origin: string,
  email: string,
): Promise<Measurement[]> {
  const outboxPage = await buildOutboxPage()
  const requests = await request.newContext()
  try {
    // Sets the first planned write aside, to be queued after the thousand others.
    const [last, ...writes] = await planWrites(await Session.start(requests, email, origin))
    await outboxPage.serve(context, origin)
    const page = await context.newPage()
    await page.goto(`${origin}/c`)
    await page.waitForLoadState('networkidle')
    // Takes undefined too, since by its type the write that was set aside may be missing; such
    // entries are dropped inside the page.
    const queue = (writes: (QueuedWrite | undefined)[]) =>
      page.evaluate((writes) => window.outboxPage.queue(writes.filter((write) => !!write)), writes)

    await context.setOffline(true)
    await queue(writes)
    await page.waitForTimeout(1000) // lets follow-up work of the previous writes end
    const storing = await findLongestTask(page, () => queue([last]))
    // Going online belongs to the measured work, so that sending is watched from its very start.
    // The work ends when the outbox lists no more statuses. The pause between the queries keeps
    // them from adding much load to the page that is being timed.
    const draining = await findLongestTask(page, async () => {
      await context.setOffline(false)
      while (await page.evaluate(async () => (await window.outboxPage.readStatuses()).length > 0)) {
        await page.waitForTimeout(1000)
      }
    })
    return [
      { name: `storing a write while ${WRITES} wait: longest task, ms`, value: storing },
      { name: `sending ${WRITES} writes: longest task, ms`, value: draining },
    ]
  } finally {
    // Runs after a failure as well, so that neither the request context nor the built page is left
    // behind.
    await requests.dispose()
    await outboxPage.remove()
  }
}
