/*
 * Compares over HTTP what clients and trainers can read and change in progress data: weights,
 * measurements, photos, cardio, strength, mobility and daily steps. The same request is often sent
 * by several sessions, so that one answer sets the standard for another or shows who is refused.
 * Entries that the tests add carry a date in 2020, which puts them apart from the recent ones.
 */
import { expect } from '@playwright/test'

import type {
  CardioExercise,
  CardioProgress,
  CardioRecords,
  MobilityCompliance,
} from '@/domain/exerciseProgress'
import type { MeasurementsEntry, StrengthProgress } from '@/domain/progress'

import { findClient, readBody, statusOf } from './support/answers'
import { test } from './support/signedIn'

test('a client and their trainer see the same progress', async ({ signIn }) => {
  const [client, trainer] = [await signIn('client'), await signIn('trainer')]
  const id = await findClient(trainer, { searchTerm: 'Ковалёва' })
  // Asks for the same data twice, as the client under `my/` and as the trainer with a `clientId`,
  // and demands equal answers. It returns the client's body for further checks; the path serves as
  // the message when a comparison in the loop fails.
  const see = async <Body>(path: string, query = ''): Promise<Body> => {
    const own = await readBody<Body>(client.get(`my/${path}?${query}`))
    expect(await readBody(trainer.get(`${path}?clientId=${id}&${query}`)), path).toEqual(own)
    return own
  }
  for (const path of ['body-weights', 'body-weights/trend', 'measurements', 'photos']) {
    expect(await see(path), path).toBeTruthy()
  }

  const [cardio] = await see<CardioExercise[]>('cardio-progress/exercises')
  const exercise = `exerciseId=${cardio?.exerciseId}`
  const { dataPoints } = await see<CardioProgress>('cardio-progress', exercise)
  expect(dataPoints.length).toBeGreaterThan(3)
  const dates = dataPoints.map(({ weekStart }) => weekStart)
  // Removing duplicates and sorting must change nothing, so each week appears once and in
  // ascending order.
  expect(dates).toEqual([...new Set(dates)].toSorted())
  const records = await see<CardioRecords>('cardio-progress/records', exercise)
  expect(records.longestSessionDurationSeconds).toBeGreaterThanOrEqual(
    Math.max(...dataPoints.map(({ totalDurationSeconds }) => totalDurationSeconds)),
  )

  const { exercises } = await see<MobilityCompliance>('mobility-compliance')
  expect(exercises[0]).toMatchObject({ exerciseName: expect.stringMatching(/./) })

  // This list is read for the client alone, as it merely supplies the id; the comparison with the
  // trainer follows on the progress itself.
  const [strength] = await readBody<CardioExercise[]>(client.get('my/strength-progress/exercises'))
  const course = `exerciseId=${strength?.exerciseId}`
  expect((await see<StrengthProgress>('strength-progress', course)).dataPoints).not.toEqual([])
})

test('trainers follow their own progress, which nobody else sees', async ({ signIn }) => {
  const [trainer, other, client] = [
    await signIn('trainer'),
    await signIn('trainer2'),
    await signIn('client'),
  ]
  const own = 'my-training/progress'
  for (const path of ['body-weights', 'measurements', 'strength/exercises', 'cardio/exercises']) {
    // One path, three outcomes: the owner sees data, another trainer gets an empty list instead of
    // an error, and a client is refused.
    expect(await readBody(trainer.get(`${own}/${path}`)), path).not.toEqual([])
    expect(await readBody(other.get(`${own}/${path}`)), path).toEqual([])
    expect(await statusOf(client.get(`${own}/${path}`)), path).toBe(403)
  }
  const { exercises } = await readBody<MobilityCompliance>(
    trainer.get(`${own}/mobility-compliance`),
  )
  expect(exercises).toHaveLength(1)
  // Without any weight there is no trend to give, hence 204. This is asked before the second
  // trainer posts a weight below.
  expect(await statusOf(other.get(`${own}/body-weights/trend`))).toBe(204)

  const [latest] = await readBody<MeasurementsEntry[]>(trainer.get(`${own}/measurements`))
  // A trainer's own entry cannot be reached through the route for clients' measurements, even by
  // its owner.
  expect(await statusOf(trainer.delete(`measurements/${latest?.id}`))).toBe(404)
  const entries = [{ measurementPointId: 8, value: 33 }]
  await other.post(`${own}/measurements`, { recordedDate: '2020-01-05', entries })
  await other.post(`${own}/body-weights`, { recordedDate: '2020-01-05', weight: 78 })
  // `toMatchObject` compares the length of arrays, so this also proves that the new entry is the
  // only one.
  expect(await readBody(other.get(`${own}/measurements`))).toMatchObject([{ entries }])
  expect(await readBody(other.get(`${own}/body-weights`))).toMatchObject([{ weight: 78 }])
})

test('a client deletes their own measurements alone', async ({ signIn }) => {
  const [client, stranger] = [await signIn('client'), await signIn('client2')]
  const list = () => readBody<MeasurementsEntry[]>(client.get('my/measurements'))
  const entries = [{ measurementPointId: 2, value: 69.5 }]
  const before = await list()
  await client.post('my/measurements', { recordedDate: '2020-01-05', entries })
  // The list runs from the newest to the oldest, so an entry dated 2020 is found at the end.
  const id = (await list()).at(-1)?.id
  // The stranger tries first. The owner's 204 afterwards shows that the refused request left the
  // entry in place.
  expect(await statusOf(stranger.delete(`my/measurements/${id}`))).toBe(404)
  expect(await statusOf(client.delete(`my/measurements/${id}`))).toBe(204)
  expect(await list()).toEqual(before)
})

test('a trainer sets the steps of a day, which the client sees', async ({ signIn }) => {
  const [client, trainer] = [await signIn('client'), await signIn('trainer')]
  const path = `clients/${await findClient(trainer, { searchTerm: 'Ковалёва' })}/daily-target`
  const assign = (targetSteps: number, trainerComment: string | null = null) =>
    statusOf(trainer.put(path, { targetSteps, trainerComment }))
  // 99 is one below the smallest accepted value, as the 100 that follows is taken; 100 001 is
  // refused for being too large.
  for (const targetSteps of [99, 100_001]) expect(await assign(targetSteps)).toBe(400)
  expect(await assign(100, ' Ходите пешком ')).toBe(204)
  // The comment comes back without its outer spaces. The same object later serves as a valid body,
  // so the other trainer's 404 is not due to its content.
  const target = { targetSteps: 100, trainerComment: 'Ходите пешком' }
  expect(await readBody(client.get('my/daily-target'))).toEqual(target)
  expect(await statusOf(trainer.delete(path))).toBe(204)
  expect(await statusOf(client.get('my/daily-target'))).toBe(404)
  expect(await statusOf(trainer.get(path))).toBe(404)
  // Turns the path into `clients/…/daily-steps`: the steps already recorded remain after the
  // target is deleted.
  expect(await readBody(trainer.get(path.replace('target', 'steps')))).not.toEqual([])
  const stranger = await signIn('trainer2')
  expect(await statusOf(stranger.put(path, target))).toBe(404)
})
