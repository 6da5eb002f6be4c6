/*
 * Checks the API for trainers and clients without opening a page: the roster, who may reach whom,
 * changes of status, check-in templates and daily records. Each test signs in by account name and
 * sends its requests through the session it gets. Many expectations rest on the seeded data, such
 * as a roster of 40 clients. Refusals are checked along with successes, often by reading the
 * record again.
 */
import { expect } from '@playwright/test'

import type { Client, ClientPage } from '@/domain/client'
import type { DashboardSummary } from '@/domain/clientHome'
import type { DailyStepsEntry } from '@/domain/progress'

import { findClient, readBody, statusOf } from './support/answers'
import type { Session } from './support/session'
import { test } from './support/signedIn'

/**
 * URLSearchParams encodes spaces and Cyrillic letters. An empty query asks for the roster with its
 * defaults.
 */
const findClients = (trainer: Session, query: Record<string, string>): Promise<ClientPage> =>
  readBody(trainer.get(`clients?${new URLSearchParams(query)}`))

test('a trainer pages, filters and searches the roster', async ({ signIn }) => {
  const trainer = await signIn('trainer')
  // 40 clients at 25 a page leave 15 for the second.
  const lastPage = await findClients(trainer, { page: '2', pageSize: '25' })
  expect([lastPage.totalCount, lastPage.items.length]).toEqual([40, 15])

  const byStatus = await Promise.all(
    ['1', '2', '3', '4', '5'].map((statusId) => findClients(trainer, { statusId })),
  )
  const counts = byStatus.map(({ totalCount }) => totalCount)
  // Together with the sum of 40 this shows that the five statuses cover the whole roster and none
  // is empty.
  expect(Math.min(...counts)).toBeGreaterThan(0)
  expect(counts.reduce((sum, count) => sum + count)).toBe(40)

  // The search has to ignore outer spaces, case, the order of the names and the difference between
  // 'е' and 'ё'.
  const found = await findClients(trainer, { searchTerm: ' ковалева АННА ' })
  expect(found.items.map(({ fullName }) => fullName)).toEqual(['Анна Ковалёва'])
})

test('whoever has signed up signs in with the address on their card', async ({ signIn }) => {
  const trainer = await signIn('trainer')
  const { items } = await findClients(trainer, { pageSize: '100' })
  const cards = await Promise.all(
    items.map(({ id }) => readBody<Client>(trainer.get(`clients/${id}`))),
  )
  const signedUp = cards.filter(({ hasClientAccount }) => hasClientAccount)
  // Guards against a nearly empty list, for which the checks below would pass without testing
  // much.
  expect(signedUp.length).toBeGreaterThan(30)
  await Promise.all(
    signedUp.map(async ({ email, firstName }) => {
      // The part of the address before '@' is the account name that signIn takes.
      const session = await signIn(email?.split('@')[0] ?? '')
      expect(await readBody(session.get('my/profile'))).toMatchObject({ email, firstName })
    }),
  )
})

test('nobody reaches the clients of another trainer', async ({ signIn }) => {
  const id = await findClient(await signIn('trainer'), { searchTerm: 'Орлов' })
  const otherTrainer = await signIn('trainer2')
  // Another trainer gets the same 404 as for a removed client, so the answer doesn't tell that the
  // client exists. An account of the wrong kind gets 403.
  expect(await statusOf(otherTrainer.get(`clients/${id}`))).toBe(404)
  expect(await statusOf(otherTrainer.post(`clients/${id}/pause`))).toBe(404)
  expect(await statusOf(otherTrainer.delete(`clients/${id}`))).toBe(404)
  const client = await signIn('client')
  expect(await statusOf(client.get(`clients/${id}`))).toBe(403)
  expect(await statusOf(otherTrainer.get('my/dashboard'))).toBe(403)
})

test('a status changes only along its ways', async ({ signIn }) => {
  const trainer = await signIn('trainer')
  const actions = ['activate', 'pause', 'resume', 'archive', 'restore']
  // The outer key is the current status; the inner object maps each allowed action to the status
  // it leads to. Of the 25 pairs 6 are allowed, and the other 19 must be refused.
  const ways: Record<string, Record<string, number>> = {
    1: {},
    2: { activate: 3 },
    3: { pause: 4, archive: 5 },
    4: { resume: 3, archive: 5 },
    5: { restore: 3 },
  }
  for (const [statusId, allowed] of Object.entries(ways)) {
    for (const action of actions) {
      // Looked up again for every pair, because an allowed action moves its client to another
      // status. Each status therefore needs enough clients to last through its own row.
      const id = await findClient(trainer, { statusId })
      const answer = await trainer.post(`clients/${id}/${action}`)
      const { statusId: after } = await readBody<Client>(trainer.get(`clients/${id}`))
      const isAllowed = action in allowed
      // Compares the code and the status read afterwards: pausing from 3 gives [204, 4], while
      // resuming from 3 gives [409, 3].
      expect([answer.status(), after], `${action} from ${statusId}`).toEqual(
        isAllowed ? [204, allowed[action]] : [409, Number(statusId)],
      )
      if (!isAllowed) expect((await answer.json()).detail).toMatch(/только/)
    }
  }
})

test('a new client is checked, invited, noted and removed', async ({ signIn }) => {
  const trainer = await signIn('trainer')
  const entered = {
    firstName: ' Зоя ',
    lastName: null,
    age: null,
    height: 170.5,
    startWeight: 61,
    goalId: 2,
    levelId: 1,
  }
  // Each fault spoils one field of an otherwise valid client, so exactly one error is expected.
  // The text '61' is refused even though it reads as a number.
  const faults = [
    [{ firstName: '  ' }, 'Укажите имя'],
    [{ age: 200 }, 'Возраст: введите целое число от 10 до 110'],
    [{ startWeight: '61' }, 'Вес: введите число'],
    [{ goalId: 9 }, 'Выберите цель'],
  ] as const
  for (const [fault, description] of faults) {
    const refusal = await trainer.post('clients', { ...entered, ...fault })
    expect(refusal.status()).toBe(400)
    expect((await refusal.json()).errors).toEqual([expect.objectContaining({ description })])
  }

  const id = await readBody<string>(trainer.post('clients', entered))
  const note = { text: '  Любит плавать ' }
  expect(await statusOf(trainer.put(`clients/${id}/trainer-note`, note))).toBe(204)
  // The name was sent with spaces around it and without a last name, so the full name is just the
  // trimmed first name.
  expect(await readBody<Client>(trainer.get(`clients/${id}`))).toMatchObject({
    fullName: 'Зоя',
    statusId: 1,
    hasClientAccount: false,
    engagement: { score: null },
  })
  // Without a query the roster starts with the client added last.
  const [newest] = (await findClients(trainer, {})).items
  expect(newest).toMatchObject({ id, trainerNote: 'Любит плавать', activeProgramStatus: null })

  expect(await statusOf(trainer.delete(`clients/${id}`))).toBe(204)
  expect(await statusOf(trainer.get(`clients/${id}`))).toBe(404)
})

test('the demo client can be removed, but not changed', async ({ signIn }) => {
  const trainer = await signIn('trainer')
  const id = await findClient(trainer, { searchTerm: 'Примеров' })
  // The refusal concerns changes only; the same client can be deleted below.
  const refusal = await trainer.put(`clients/${id}/trainer-note`, { text: 'Заметка' })
  expect(refusal.status()).toBe(403)
  expect(await refusal.json()).toMatchObject({ error_code: 'Demo.ReadOnly' })
  expect(await statusOf(trainer.delete(`clients/${id}`))).toBe(204)
})

test('a check-in template is assigned, changed and taken away', async ({ signIn }) => {
  const trainer = await signIn('trainer')
  const withTemplate = await findClient(trainer, { searchTerm: 'Ковалёва' })
  // Borrows the id of a template from a client who already has one, as the test creates none
  // itself.
  const { checkInAssignments = [] } = await readBody<Client>(trainer.get(`clients/${withTemplate}`))
  const templateId = checkInAssignments[0]?.templateId ?? ''

  const path = `clients/${await findClient(trainer, { searchTerm: 'Соня' })}`
  // A function, so that each call sends a new request: the first assigns the template, the second
  // meets the existing assignment and gets 409.
  const assign = () => trainer.post(`${path}/check-in-templates`, { templateId, frequencyId: 1 })
  const assignments = async () => (await readBody<Client>(trainer.get(path))).checkInAssignments
  expect(await statusOf(assign())).toBe(204)
  expect(await statusOf(assign())).toBe(409)
  await trainer.put(`${path}/check-in-templates/${templateId}/frequency`, { frequencyId: 4 })
  // Still a single assignment, with the frequency changed from 1 to 4 in place.
  expect(await assignments()).toEqual([{ templateId, frequencyId: 4 }])
  await trainer.delete(`${path}/check-in-templates/${templateId}`)
  expect(await assignments()).toEqual([])
})

test('the home page sums up the day', async ({ signIn }) => {
  const client = await signIn('client')
  const summary = await readBody<DashboardSummary>(client.get('my/dashboard'))
  expect(summary).toMatchObject({
    trainerName: 'Марина Соболева',
    pendingCheckin: { daysRemaining: 1 },
    todayWorkout: { alreadyRecordedToday: false },
    currentWeight: { trend: 'down' },
    nutritionPlan: { isTrainingDay: true },
  })
  expect(summary.workoutStreak).toBeGreaterThan(0)
  expect(summary.weekWorkouts).toHaveLength(7)
})

test('each day has one weight and one number of steps, and no future', async ({ signIn }) => {
  const client = await signIn('client')
  // the dates in these two time zones always differ
  const ahead = { 'X-Palvano-Time-Zone': 'Pacific/Kiritimati' }
  const behind = { 'X-Palvano-Time-Zone': 'Pacific/Pago_Pago' }
  // Kiritimati is 14 hours ahead of UTC, so adding 14 hours makes the UTC date the local one
  // there. At 11:00 UTC on a Monday this gives Tuesday, while Pago Pago, 11 hours behind UTC, has
  // just reached Monday.
  const dayInTheEast = (daysAhead: number) =>
    new Date(Date.now() + (14 + 24 * daysAhead) * 3_600_000).toISOString().slice(0, 10)
  const recordedDate = dayInTheEast(0)

  for (const stepsCount of [-1, 200_001, 9000.4, null]) {
    const refusal = await client.post('my/daily-steps', { stepsCount, recordedDate }, ahead)
    expect(refusal.status()).toBe(400)
  }
  for (const weight of [0, 500.1]) {
    const refusal = await client.post('my/body-weights', { weight, recordedDate }, ahead)
    expect(refusal.status()).toBe(400)
  }
  // Tomorrow in the zone furthest ahead is a future date everywhere, so it is refused.
  const steps = { stepsCount: 8000, recordedDate: dayInTheEast(1) }
  expect(await statusOf(client.post('my/daily-steps', steps, ahead))).toBe(400)

  // Both rounds write to the same date. In the second the client is in a zone where that date
  // hasn't begun, yet the record is accepted and replaces the first.
  for (const [stepsCount, weight, place] of [
    [4000, 70, ahead],
    [9000, 61.3, behind], // after a flight to the west
  ] as const) {
    await readBody(client.post('my/daily-steps', { stepsCount, recordedDate }, place))
    expect(await statusOf(client.post('my/body-weights', { weight, recordedDate }, place))).toBe(
      204,
    )
  }
  const range = `from=${recordedDate}&to=${recordedDate}`
  const days = await readBody<DailyStepsEntry[]>(client.get(`my/daily-steps?${range}`))
  // One entry with 9000 steps: the later number replaces the 4000 and isn't added to it.
  expect(days).toEqual([expect.objectContaining({ recordedDate, stepsCount: 9000 })])
  // Asked for from the eastern zone, where the recorded date is today.
  const summary = await readBody<DashboardSummary>(client.get('my/dashboard', ahead))
  expect(summary.currentWeight?.currentWeight).toBe(61.3)
})
