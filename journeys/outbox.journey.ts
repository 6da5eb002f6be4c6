import type { ClientDraft, ClientDraftListItem } from '@/clients/types'
import type { AssignedProgram, ProgramSummary } from '@/programs/types'
import type { WorkoutResult } from '@/workout/types'

import { createRandom } from '../service/data/seeds/random'
import { baseCatalogue } from '../service/programs/catalogue'
import { findClient, readBody } from './support/answers'
import { expect, test } from './support/journey'
import { buildOutboxPage, type OutboxPage } from './support/outboxPage'
import { PlannedTab } from './support/outboxPlan'
import { Session } from './support/session'
import { signIn } from './support/signIn'

const TRAINER = 'trainer@palvano.test'
const ROUNDS = 14
const WRITES_A_ROUND = 10
const PATHS = [
  '/api/v1.0/workout-results',
  '/api/v1.0/workout-results/*',
  '/api/v1.0/programs/*/results',
  '/api/v1.0/client-drafts*',
]

let outboxPage: OutboxPage

test.beforeAll(async () => {
  outboxPage = await buildOutboxPage()
})
test.afterAll(() => outboxPage.remove())

test.skip(({ isMobile }) => isMobile, 'nothing of this is to be seen on a screen')

async function findProgram(trainer: Session): Promise<AssignedProgram> {
  const clientId = await findClient(trainer, { searchTerm: 'Анна Ковалёва' })
  const programs = await readBody<ProgramSummary[]>(trainer.get(`programs?clientId=${clientId}`))
  return readBody(trainer.get(`programs/${programs[0]?.id}`))
}

/** What the service holds of the days on which only this test has recorded anything. */
async function readResults(trainer: Session, program: AssignedProgram) {
  const days = await Promise.all(
    program.trainingDays.map(({ id }) =>
      readBody<WorkoutResult[]>(trainer.get(`programs/${program.id}/days/${id}/results`)),
    ),
  )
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

const sorted = (records: readonly object[]): string[] =>
  records.map((record) => JSON.stringify(record)).sort()

test('hundreds of writes arrive once, through cut connections, reloads and three tabs', async ({
  page,
  context,
  request,
  baseURL,
}) => {
  test.setTimeout(240_000)
  // The clock of the pages runs ahead for hours.
  await request.post(`/_control/accounts/${TRAINER}`, { data: { tokenSeconds: 900_000 } })
  const trainer = await Session.start(request, TRAINER)
  const program = await findProgram(trainer)
  await signIn(page, TRAINER)
  await outboxPage.serve(context, baseURL ?? '')
  // A page that doesn't come from the network has to ask before it reaches one on this machine.
  await context.grantPermissions(['local-network-access'])
  await context.clock.install()

  const exerciseIds = baseCatalogue.slice(0, 20).map(({ id }) => id)
  const pages = [page, await context.newPage(), await context.newPage()]
  const tabs = pages.map((page, index) => {
    return { page, plan: new PlannedTab(index, program, exerciseIds) }
  })
  await Promise.all(pages.map((page) => page.goto('/clients')))
  const random = createRandom('connections')
  const breakConnections = async (): Promise<void> => {
    const how = random.pick([
      { drop: 'before' },
      { drop: 'after' },
      { drop: 'after' },
      { status: random.pick([500, 503]) },
      { status: 429, headers: { 'Retry-After': '90' } },
    ])
    const data = { path: random.pick(PATHS), times: random.integer(1, 4), ...how }
    await request.post('/_control/faults', { data })
  }

  let t=Date.now(); const lap=(n: string)=>{ console.log(n, Date.now()-t); t=Date.now() }
  for (let round = 0; round < ROUNDS; round += 1) {
    await context.setOffline(random.chance(0.3))
    await breakConnections()
    await breakConnections()
    await Promise.all(
      tabs.map(({ page, plan }) => {
        const writes = Array.from({ length: WRITES_A_ROUND }, () => plan.write())
        return page.evaluate((writes) => window.outboxPage.queue(writes), writes)
      }),
    )
    lap('queued')
    await page.waitForTimeout(random.integer(0, 300))
    const { page: reloaded } = random.pick(tabs)
    await reloaded.reload()
    lap('reloaded')
    await context.clock.fastForward(random.integer(1, 200) * 1000)
  }

  await context.setOffline(false)
  await request.delete('/_control/faults')
  let left: string[] = []
  const readWaiting = async (): Promise<string[]> => {
    const before = left.length
    left = await page.evaluate(() => window.outboxPage.readStatuses())
    lap('waiting '+left.length)
    // Only what stands still has to be waited for: a jump of the clock cuts what is on its way.
    if (left.length === before) await context.clock.fastForward(300_000)
    return left
  }
  await expect.poll(readWaiting, { timeout: 60_000, intervals: [500] }).toEqual([])

  const results = tabs.flatMap(({ plan }) => [...plan.results.values()])
  const drafts = tabs.flatMap(({ plan }) => plan.drafts)
  expect(sorted(await readResults(trainer, program))).toEqual(sorted(results))
  expect(sorted(await readDrafts(trainer))).toEqual(sorted(drafts))
})
