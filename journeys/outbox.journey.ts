/*
 * Drives the app's queue of unsent writes through cut connections, error answers, offline spells
 * and reloads, then compares what the service stored with what three tabs planned. Each tab's plan
 * hands out the writes and also keeps the end state they should lead to, while a separate trainer
 * session reads the stored records through the API. Faults are registered before the first write,
 * and nothing is compared until the queue has run empty. A second test puts a write straight into
 * IndexedDB and checks that it is announced under a different trainer and sent after the return to
 * the first.
 */
import type { Page } from '@playwright/test'

import type { OutboxOp } from '@/core/outbox'
import type { ClientDraft, ClientDraftListItem } from '@/domain/client'
import type { AssignedProgram, ProgramSummary } from '@/domain/program'
import type { WorkoutResult } from '@/domain/workout'

import { baseCatalogue } from '../service/exercises/catalogue'
import { createRandom } from '../service/seeds/random'
import { findClient, readBody } from './support/answers'
import { buildOutboxPage } from './support/buildOutboxPage'
import { expect, test } from './support/journey'
import { PlannedTab } from './support/outboxPlan'
import { Session } from './support/session'
import { signIn } from './support/signIn'
import { uploadFile } from './support/uploadFile'

const TRAINER = 'trainer@palvano.test'
const CLIENT = 'client@palvano.test'
/**
 * Three tabs each queue 8 × 10 writes, so a run makes 240.
 */
const ROUNDS = 8
const WRITES_A_ROUND = 10
/** The longest delay between two tries of a write. Larger jumps of the clock would end the session. */
const LONGEST_WAIT = 6 * 60_000
const PATHS = ['workout-results*', 'programs/*/results', 'client-drafts', 'client-drafts/*']
/**
 * With 'after' the service has handled the write and only its answer is lost, so a repeated try
 * must not store it a second time. With 'before' a repeat is the only way for it to arrive.
 */
const FAILURES = [
  { drop: 'before' },
  { drop: 'after' },
  { drop: 'after' },
  { status: 500 },
  { status: 503 },
  { status: 429, headers: { 'Retry-After': '90' } },
]

test.skip(({ isMobile }) => isMobile, 'nothing of this is to be seen on a screen')

/**
 * The list holds only summaries, so a second request fetches the program with its training days.
 * The client's first program is taken.
 */
async function findProgram(trainer: Session): Promise<AssignedProgram> {
  const clientId = await findClient(trainer, { searchTerm: 'Анна Ковалёва' })
  const programs = await readBody<ProgramSummary[]>(trainer.get(`programs?clientId=${clientId}`))
  return readBody(trainer.get(`programs/${programs[0]?.id}`))
}

/** The stored results of dates that only this test uses. */
async function readResults(trainer: Session, program: AssignedProgram) {
  const days = await Promise.all(
    program.trainingDays.map(({ id }) =>
      readBody<WorkoutResult[]>(trainer.get(`programs/${program.id}/days/${id}/results`)),
    ),
  )
  // Dates are compared as text, which works because they start with the year: '2021-05-05' sorts
  // before '2022', and later results stay out. Attachments are cut down to the part after
  // '/_storage/', so the host in the address doesn't matter.
  return days
    .flat()
    .filter(({ recordedDate }) => recordedDate < '2022')
    .map(({ exerciseEntryId, recordedDate, status, sets, note, ...result }) => ({
      exerciseEntryId,
      recordedDate,
      status,
      reps: sets.map(({ reps }) => reps),
      note,
      performed: result.performedExercise?.exerciseId ?? null,
      attachments: result.attachments.map(({ url }) => url.split('/_storage/')[1]),
    }))
}

/**
 * The list lacks the entries, so each draft is fetched by itself. Only one page of 100 is read;
 * drafts beyond it would be missing from the comparison. Of each entry's sets, only the first
 * counts.
 */
async function readDrafts(trainer: Session) {
  const { items } = await readBody<{ items: ClientDraftListItem[] }>(
    trainer.get('client-drafts?pageSize=100'),
  )
  const drafts = await Promise.all(
    items.map(({ id }) => readBody<ClientDraft>(trainer.get(`client-drafts/${id}`))),
  )
  return drafts.map(({ id, firstName, age, statusId, introProtocol }) => ({
    id,
    firstName,
    age,
    isCompleted: statusId === 2,
    entries: introProtocol.entries.map(({ id, exercise, sets }) => ({
      id,
      exerciseId: exercise.systemExerciseId,
      reps: sets[0]?.reps ?? null,
    })),
  }))
}

/**
 * Makes lists comparable whatever their order. Duplicates stay in, so a write stored twice fails
 * the test. The text depends on the order of keys, so the plans must build their records with the
 * keys in the same order as readResults and readDrafts.
 */
const sorted = (records: readonly object[]): string[] =>
  records.map((record) => JSON.stringify(record)).sort()

test('hundreds of writes arrive once, through cut connections, reloads and three tabs', async ({
  page,
  context,
  request,
  baseURL,
}) => {
  test.setTimeout(240_000)
  // The pages' fake clock runs hours ahead, so tokens must live longer.
  await request.post(`/_control/accounts/${TRAINER}`, { data: { tokenSeconds: 900_000 } })
  const trainer = await Session.start(request, TRAINER)
  const program = await findProgram(trainer)
  // Read before the first write, so that drafts already there can be added to the expected ones at
  // the end.
  const earlierDrafts = await readDrafts(trainer)
  await signIn(page, TRAINER)
  const outboxPage = await buildOutboxPage()
  await outboxPage.serve(context, baseURL ?? '')
  await context.clock.install()

  const exerciseIds = baseCatalogue.slice(0, 20).map(({ id }) => id)
  // Pages of one context share cookies and IndexedDB, so the new tabs are signed in as well and
  // all three work on the same queue.
  const pages = [page, await context.newPage(), await context.newPage()]
  const films = await Promise.all(
    Array.from({ length: 60 }, () => uploadFile(trainer, 'workout-video', program.clientId)),
  )
  const tabs = pages.map((page, index) => {
    return { page, plan: new PlannedTab(index, program, exerciseIds, films) }
  })
  await Promise.all(pages.map((page) => page.goto('/analytics')))
  // The faults and rounds draw from this one source in turn, so an added or removed draw shifts
  // all those after it.
  const random = createRandom('connections')
  for (const path of PATHS.map((path) => `/api/v1.0/${path}`)) {
    for (const failure of FAILURES) {
      // A rule without a failure goes ahead of each failing one, so some requests to the path
      // succeed between two failures. The requests are awaited one by one to register the rules in
      // that order.
      const unharmed = { path, times: random.integer(1, path.endsWith('drafts') ? 2 : 9) }
      await request.post('/_control/faults', { data: unharmed })
      await request.post('/_control/faults', { data: { path, times: 1, ...failure } })
    }
  }

  for (let round = 0; round < ROUNDS; round += 1) {
    // Set in each round, so a round drawn as online also ends an offline spell of the round
    // before.
    await context.setOffline(random.chance(0.2))
    await Promise.all(
      tabs.map(({ page, plan }) => {
        // The plan lives in the test and not in the page, so what it expects survives a reload.
        // Only the plain data of the writes crosses into the browser.
        const writes = Array.from({ length: WRITES_A_ROUND }, () => plan.write())
        return page.evaluate((writes) => window.outboxPage.queue(writes), writes)
      }),
    )
    // Closes the page at a random time: before, while or after its writes are sent.
    await page.waitForTimeout(random.integer(0, 600))
    if (random.chance(0.4)) await random.pick(tabs).page.reload()
    await context.clock.fastForward(random.integer(1, 200) * 1000)
  }

  await context.setOffline(false)
  // While no write leaves the queue, the jump doubles with each pass: 2000, 4000 and so on to 256
  // 000, then 360 000 instead of 512 000. When the queue gets shorter it falls back to 1000, and
  // that pass leaves the clock alone.
  let waiting: string[] = []
  let jump = 1000
  await expect(async () => {
    const before = waiting.length
    waiting = await page.evaluate(() => window.outboxPage.readStatuses())
    // Jumps only while nothing is being sent, since a jump makes running requests time out.
    jump = waiting.length < before ? 1000 : Math.min(jump * 2, LONGEST_WAIT)
    if (jump > 1000) await context.clock.fastForward(jump)
    // Throws while anything is left, which makes toPass run the block again.
    expect(waiting).toEqual([])
  }).toPass({ timeout: 90_000, intervals: [150] })
  const requests = await readBody<{ method: string; status: number | null }[]>(
    request.get('/_control/requests?path=/api/v1.0/*'),
  )
  // A null status belongs to a request that got no answer and counts as a failure here. Refusals
  // below 429, such as 409, don't.
  const failed = requests.filter(({ method, status }) => method !== 'GET' && (status ?? 500) >= 429)
  // Four paths with six failures make 24 failing rules. At least 12 failures must have struck, or
  // the run would prove little about retries.
  expect(failed.length).toBeGreaterThanOrEqual(2 * FAILURES.length)
  // The rules name no method, so one left over for 'client-drafts' could also hit the reads below.
  await request.delete('/_control/faults')

  const results = tabs.flatMap(({ plan }) => [...plan.results.values()])
  const drafts = tabs.flatMap(({ plan }) => plan.drafts)
  expect(sorted(await readResults(trainer, program))).toEqual(sorted(results))
  expect(sorted(await readDrafts(trainer))).toEqual(sorted([...earlierDrafts, ...drafts]))
  await outboxPage.remove()
})

/** Stores a write in the queue, as if left by an earlier visit. */
const leaveInQueue = (page: Page, op: OutboxOp): Promise<void> =>
  page.evaluate(
    (op) =>
      new Promise((resolve) => {
        // Opened without a version, the database keeps its current one. The app must have created
        // the 'ops' store by then, or the transaction can't be started.
        const opening = indexedDB.open('palvano-outbox')
        opening.addEventListener('success', () => {
          const transaction = opening.result.transaction('ops', 'readwrite')
          transaction.objectStore('ops').put(op)
          // Waits for the whole transaction and not just for the put, so the write is stored
          // before the test reloads the page.
          transaction.addEventListener('complete', () => resolve())
        })
      }),
    op,
  )

test('what was recorded for an earlier trainer is told of, and arrives when they are back', async ({
  page,
  request,
}) => {
  const trainer = await Session.start(request, TRAINER)
  const program = await findProgram(trainer)
  const [day] = program.trainingDays
  const moveClient = async (trainer: string): Promise<void> => {
    await request.post(`/_control/accounts/${CLIENT}`, { data: { trainer } })
    await page.reload()
  }
  // Must start before the sign-in, because waitForRequest sees only requests sent after its call.
  // It is awaited later.
  const scopeOfRequest = page
    .waitForRequest((sent) => 'x-palvano-authorization-scope' in sent.headers())
    .then((sent) => sent.headers()['x-palvano-authorization-scope'] ?? '')
  await signIn(page, CLIENT)
  const authorizationScopeId = await scopeOfRequest

  await moveClient('trainer2@palvano.test')
  const alert = page.getByRole('alert').filter({ hasText: 'Не отправлено: 1 тренировка' })
  await expect(page.getByRole('heading', { level: 1 })).toBeVisible()
  // The scope was captured under the first trainer, so the write belongs to neither the current
  // trainer nor the current scope. The identity is the second part of the scope between colons,
  // URL-decoded. The 2021 date brings the result within what readResults returns.
  await leaveInQueue(page, {
    opId: 'left',
    identityId: decodeURIComponent(authorizationScopeId.split(':')[1] ?? ''),
    authorizationScopeId,
    method: 'POST',
    path: 'my/workout-results',
    body: {
      programId: program.id,
      trainingDayId: day?.id,
      exerciseEntryId: day?.exercises[0]?.id,
      recordedDate: '2021-05-05',
      status: 1,
      sets: [{ setNumber: 1, reps: 8 }],
      isDeload: false,
      deloadReasonId: null,
    },
    dedupeKey: 'left',
    capturedAt: '2021-05-05T10:00:00.000Z',
    status: 'pending',
    attempts: 0,
    lastError: null,
    nextRetryAt: 0,
    visibility: 'visible',
    revision: 1,
  })
  await page.reload()
  await expect(alert).toContainText('5 мая 2021')
  await alert.getByRole('button', { name: 'Понятно' }).click()
  await expect(alert).toBeHidden()

  await moveClient(TRAINER)
  // Polls because the write is sent some time after the reload. The array must match in length
  // too, so a second copy would fail.
  await expect.poll(() => readResults(trainer, program)).toMatchObject([{ reps: [8] }])
})
