/*
 * Checks over HTTP what passes between a trainer and a client: body figures, check-ins, nutrition
 * plans and blocks. A test signs in one or more sessions through the `signIn` fixture, finds a
 * client by search term, and compares the status or body of the answers. Steps build on what
 * earlier steps of the same test have stored, so their order matters. Refusals are checked next to
 * the accepted request, which shows the condition that makes the difference.
 */
import { expect } from '@playwright/test'

import type { Checkin } from '@/domain/checkin'
import type { NutritionPlan } from '@/domain/nutrition'
import type { AssignedProgram, ProgramSummary } from '@/domain/program'
import type { BodyWeightEntry, MeasurementsEntry, ProgressPhoto } from '@/domain/progress'

import { findClient, readBody, statusOf } from './support/answers'
import type { Session } from './support/session'
import { test } from './support/signedIn'
import { uploadFile } from './support/uploadFile'

/** Most clients have Moscow's time zone. */
const today = (): string => new Date().toLocaleDateString('sv-SE', { timeZone: 'Europe/Moscow' })

test('figures that a trainer records count at once', async ({ signIn }) => {
  const trainer = await signIn('trainer')
  const clientId = await findClient(trainer, { searchTerm: 'Соня' })
  const ofClient = `clientId=${clientId}`
  const recordedDate = today()
  // Both weights have the same date, so the second takes the place of the first: the list ends
  // with 61.3 and has one weighing for that date, not two.
  for (const weight of [70, 61.3]) {
    expect(await statusOf(trainer.post('body-weights', { clientId, weight, recordedDate }))).toBe(
      204,
    )
  }
  const weights = await readBody<BodyWeightEntry[]>(trainer.get(`body-weights?${ofClient}`))
  expect(weights.at(-1)).toMatchObject({ weight: 61.3, recordedDate })
  expect(weights.filter((weighing) => weighing.recordedDate === recordedDate)).toHaveLength(1)

  const measure = (measurementPointId: number, value: number) =>
    trainer.post('measurements', {
      clientId,
      recordedDate,
      entries: [{ measurementPointId, value }],
    })
  expect(await statusOf(measure(10, 70))).toBe(400)
  // These are awaited in turn because the last one must overwrite the first. Three posts for one
  // date end in one entry with two figures: point 2 goes from 70 to 69.5 and point 1 adds 90.
  // Point 2 is expected first in the entry, although its number is higher.
  await measure(2, 70)
  await measure(1, 90)
  await measure(2, 69.5)
  const latest = () => trainer.get(`measurements/latest?${ofClient}`)
  const { id, entries } = await readBody<MeasurementsEntry>(latest())
  expect(entries.map(({ value }) => value)).toEqual([69.5, 90])
  expect(await statusOf(trainer.delete(`measurements/${id}`))).toBe(204)
})

test('a check-in is reminded of, filled in and answered', async ({ signIn }) => {
  const trainer = await signIn('trainer')
  const clientId = await findClient(trainer, { searchTerm: 'Ковалёва' })
  const [open] = await readBody<Checkin[]>(trainer.get(`check-ins?clientId=${clientId}`))
  const path = `check-ins/${open?.id}`
  // A function, so that calling it twice sends two reminders. The second comes right after the
  // first and is answered with a cooldown.
  const remind = () => readBody(trainer.post(`notifications/${path}/remind`))
  expect(await remind()).toMatchObject({ channel: 'Telegram' })
  expect(await remind()).toMatchObject({ outcome: 'Cooldown' })

  const answer = { text: ' Так держать! ' }
  // The same answer is refused with 409 while the check-in isn't submitted and accepted below once
  // it is. An empty report gives 400 and leaves the check-in open, as the full report still goes
  // through; a repeated one gives 409.
  expect(await statusOf(trainer.post(`${path}/feedback`, answer))).toBe(409)
  expect(await statusOf(trainer.post(`${path}/submit`, {}))).toBe(400)
  const photo = await uploadFile(trainer, 'checkin-photo', clientId)
  const photos = [{ url: photo, poseId: 2 }]
  const report = { weight: 61.1, photos }
  expect(await statusOf(trainer.post(`${path}/submit`, report))).toBe(204)
  expect(await statusOf(trainer.post(`${path}/submit`, report))).toBe(409)
  expect(await statusOf(trainer.post(`${path}/feedback`, answer))).toBe(204)
  // The spaces around the feedback are gone in what is stored. The photo's URL need only contain
  // the uploaded value, as the answer may wrap it in a longer address.
  expect(await readBody<Checkin>(trainer.get(path))).toMatchObject({
    status: 'reviewed',
    data: { weight: 61.1, photos: [{ url: expect.stringContaining(photo) }] },
    feedback: { text: 'Так держать!', viewedOnUtc: null },
  })
  // The photo of the report must also turn up among the client's progress photos, first in the
  // list. It is polled because it may appear there some time after the submission was answered.
  const findNewest = async () =>
    (await readBody<ProgressPhoto[]>(trainer.get(`photos?clientId=${clientId}`)))[0]
  await expect.poll(findNewest).toMatchObject({ poseName: 'Сбоку', photoDate: today() })

  // Another trainer gets 404, not 403, so the answer doesn't tell that the check-in or the client
  // exists.
  const otherTrainer = await signIn('trainer2')
  expect(await statusOf(otherTrainer.get(path))).toBe(404)
  expect(await statusOf(otherTrainer.get(`photos?clientId=${clientId}`))).toBe(404)
})

test('a nutrition plan begins with targets and grows part by part', async ({ signIn }) => {
  const trainer = await signIn('trainer')
  const clientId = await findClient(trainer, { searchTerm: 'Полина' })
  const path = `nutrition-plans/${clientId}`
  const targets = { calories: 2000, protein: 120, fat: 70, carbs: 220 }
  // Without a plan there is nothing to read or to change in part: both give 404. Creating it gives
  // 201, and creating it again 409 instead of overwriting it.
  expect(await statusOf(trainer.get(path))).toBe(404)
  expect(await statusOf(trainer.put(`${path}/water-intake`, { waterIntake: 2000 }))).toBe(404)
  expect(await statusOf(trainer.post('nutrition-plans', { clientId, ...targets }))).toBe(201)
  expect(await statusOf(trainer.post('nutrition-plans', { clientId, ...targets }))).toBe(409)

  // The training day copies the first targets, so it keeps fat at 70 and has carbs of 280, while
  // the plan itself goes to fat 65. `toEqual` compares the whole plan: a part that one of these
  // requests reset would show, and so would the water intake of 2000 that was refused above.
  const trainingDayMacros = { ...targets, carbs: 280 }
  await trainer.put(`${path}/macros`, { ...targets, fat: 65, trainingDayMacros })
  await trainer.put(`${path}/supplements`, { supplements: ['Омега-3'] })
  await trainer.put(`${path}/recommendations`, { recommendations: 'Больше овощей' })
  expect(await readBody<NutritionPlan>(trainer.get(path))).toEqual({
    ...targets,
    fat: 65,
    trainingDayMacros,
    supplements: ['Омега-3'],
    recommendations: 'Больше овощей',
    waterIntake: null,
  })
})

test('a block stops the exchange until both have lifted theirs', async ({ signIn }) => {
  const [trainer, client] = [await signIn('trainer'), await signIn('client')]
  const clientId = await findClient(trainer, { searchTerm: 'Ковалёва' })
  const path = `safety/relationships/${clientId}`
  // Either person sets a flag of their own under the same path, which holds the client's id for
  // both.
  const block = (person: Session, blocked: boolean) => person.put(`${path}/block`, { blocked })
  const supplements = () =>
    trainer.put(`nutrition-plans/${clientId}/supplements`, { supplements: [] })

  await block(client, true)
  expect(await readBody(trainer.get(path))).toEqual({
    isBlocked: true,
    blockedByMe: false,
    blockedByOther: true,
  })
  expect(await statusOf(supplements())).toBe(403)
  // The trainer blocks before the client lifts, so one block stands throughout. The client then
  // still reads `isBlocked: true`, though no longer because of a block of their own.
  await block(trainer, true)
  await block(client, false)
  expect(await readBody(client.get(path))).toMatchObject({ isBlocked: true, blockedByMe: false })

  const programs = await readBody<ProgramSummary[]>(trainer.get(`programs?clientId=${clientId}`))
  const program = `programs/${programs[0]?.id}`
  const { trainingDays } = await readBody<AssignedProgram>(trainer.get(program))
  const [day] = trainingDays
  const entryId = day?.exercises[0]?.id
  // Ids are taken from the client's existing program, so that an unknown id isn't a reason for the
  // refusals below.
  const ids = { programId: programs[0]?.id, trainingDayId: day?.id, exerciseEntryId: entryId }
  const workout = { ...ids, recordedDate: '2021-03-01', isDeload: false, deloadReasonId: null }
  const weighing = { weight: 61, recordedDate: '2021-03-01' }
  // The requests are made while this object is built; the loop then awaits their answers in turn.
  // The keys serve as messages that tell which exchange wasn't refused.
  const exchanges = {
    'a comment': trainer.post(`${program}/exercises/${entryId}/comments`, { text: 'Медленнее' }),
    'another name': trainer.put(program, { name: 'Сила', splitId: 2, clientFeedbackModeId: 2 }),
    'a workout by the trainer': trainer.post('workout-results/skip', workout),
    'a weight by the trainer': trainer.post('body-weights', { clientId, ...weighing }),
    'a workout by the client': client.post('my/workout-results/skip', workout),
    'a weight by the client': client.post('my/body-weights', weighing),
  }
  for (const [name, exchange] of Object.entries(exchanges)) {
    expect(await statusOf(exchange), name).toBe(403)
  }
  expect(await statusOf(client.get(`my/program/${programs[0]?.id}`)), 'the past stays').toBe(200)

  // With the second block lifted too, the request that gave 403 above goes through.
  await block(trainer, false)
  expect(await statusOf(supplements())).toBe(204)

  // Someone outside the relationship gets 404 for it, but can still send a report, which needs no
  // client id.
  const stranger = await signIn('client2')
  expect(await statusOf(stranger.get(path))).toBe(404)
  const report = { message: 'Помогите', clientId: null, complaint: false }
  expect(await readBody(stranger.post('safety/reports', report))).toEqual({ id: '1001' })
})
