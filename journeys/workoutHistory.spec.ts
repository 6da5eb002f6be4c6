/*
 * Checks the service's answers about past workouts, feedback and deloads over HTTP, without a
 * browser page. Most tests take the ids of the active program from `readActiveProgram` and put
 * them into later queries. Many expected values are drawn from other answers, such as the list of
 * dates or the full feedback list, so those checks rest on consistency rather than on fixed data.
 * The last test writes a deload and takes it back at the end.
 */
import { expect } from '@playwright/test'

import type { AssignedProgram } from '@/domain/program'
import type { WorkoutDaySummary, WorkoutFeedbackItem, WorkoutResult } from '@/domain/workout'

import { readBody, statusOf } from './support/answers'
import type { Session } from './support/session'
import { test } from './support/signedIn'

const query = (parameters: Record<string, string>) => String(new URLSearchParams(parameters))

/**
 * The list serves to find the active program's id; the training days come from a second request.
 */
async function readActiveProgram(client: Session): Promise<AssignedProgram> {
  const programs = await readBody<{ id: string; status: string }[]>(client.get('my/program'))
  const active = programs.find(({ status }) => status === 'Active')
  return readBody(client.get(`my/program/${active?.id}`))
}

test('a client and their trainer read the same workout, and what it was like the last time', async ({
  signIn,
}) => {
  const client = await signIn('client')
  const trainer = await signIn('trainer')
  const { id: programId, trainingDays } = await readActiveProgram(client)
  const [day] = trainingDays
  const [exercise] = day?.exercises ?? []
  const ids = { programId, trainingDayId: day?.id ?? '' }

  const dates = await readBody<string[]>(client.get(`my/workout-results/day-dates?${query(ids)}`))
  expect(dates.length).toBeGreaterThan(1)
  // Newest first. ISO dates sort as text in order of time, and `toSorted` works on a copy, so
  // `dates` keeps the service's order for the comparison.
  expect(dates).toEqual(dates.toSorted().toReversed())
  const [latest = '', earlier = ''] = dates
  const ofDate = query({ ...ids, date: latest })
  const summary = await readBody<WorkoutDaySummary>(
    client.get(`my/workout-results/day-summary?${ofDate}`),
  )
  expect(await readBody(trainer.get(`workout-results/day-summary?${ofDate}`))).toEqual(summary)
  expect(summary.exercises.map(({ exerciseName }) => exerciseName)).toEqual(
    day?.exercises.map(({ exerciseName }) => exerciseName),
  )
  expect(summary.totalVolume).toBeGreaterThan(0)
  const nothing = client.get(
    `my/workout-results/day-summary?${query({ ...ids, date: '2020-01-01' })}`,
  )
  expect(await statusOf(nothing)).toBe(204)

  const previous = {
    programId,
    exerciseEntryId: exercise?.id ?? '',
    effectiveExerciseId: exercise?.originalExerciseId ?? '',
  }
  const readPrevious = (beforeDate: string, changes = {}) =>
    client.get(`my/workout-results/previous?${query({ ...previous, beforeDate, ...changes })}`)
  const last = await readBody<WorkoutResult>(readPrevious(latest))
  // `beforeDate` itself is excluded: asked with the latest date, the service must go back, but no
  // further than the day's workout before it.
  expect(last.recordedDate >= earlier && last.recordedDate < latest).toBe(true)
  expect(last.sets.length).toBeGreaterThan(0)
  expect(await statusOf(readPrevious('2020-01-01'))).toBe(204)
  // The entry alone is not enough: for another exercise performed in its place there is no last
  // time, and the answer is 204.
  expect(await statusOf(readPrevious(latest, { effectiveExerciseId: 'another' }))).toBe(204)
  expect(
    await statusOf((await signIn('client2')).get(`my/workout-results/day-dates?${query(ids)}`)),
  ).toBe(404)
})

test('a heavy day and a light one each go by their own last time', async ({ signIn }) => {
  const client = await signIn('dmitry')
  const { id: programId, trainingDays } = await readActiveProgram(client)
  const bench = trainingDays
    .flatMap(({ exercises }) => exercises)
    .filter(({ exerciseName }) => exerciseName === 'Жим штанги лёжа')
  const loads = bench.map(({ prescription }) => prescription.weight ?? 0)
  // `Infinity` makes the check fail if there is no second entry to compare with.
  expect(loads[0]).toBeGreaterThan(loads[1] ?? Infinity)
  const read = (exerciseEntryId: string, effectiveExerciseId = '') => {
    const search = { programId, exerciseEntryId, effectiveExerciseId, beforeDate: '2999-01-01' }
    return readBody<WorkoutResult>(client.get(`my/workout-results/previous?${query(search)}`))
  }
  const ids = bench.map(({ id }) => id)
  const last = await Promise.all(bench.map((entry) => read(entry.id, entry.originalExerciseId)))
  // The same exercise stands in the program more than once, and each entry must get its own
  // result, not the newest of them all.
  expect(last.map(({ exerciseEntryId }) => exerciseEntryId)).toEqual(ids)
  const [heavy = 0, light = 0] = last.map(({ sets }) => sets[0]?.reps ?? 0)
  expect(heavy).toBeLessThanOrEqual(5)
  expect(light).toBeGreaterThanOrEqual(10)

  const latest = last.toSorted((a, b) => b.recordedDate.localeCompare(a.recordedDate))[0]
  // An entry without results of its own falls back to the newest result of the same exercise.
  expect(await read('new', bench[0]?.originalExerciseId)).toEqual(latest)
})

test('a client reads what the trainer answered, page by page', async ({ signIn }) => {
  const client = await signIn('client')
  const read = (limit: number, offset: number) =>
    readBody<WorkoutFeedbackItem[]>(
      client.get(`my/workout-results/feedback?limit=${limit}&offset=${offset}`),
    )
  const all = await read(100, 0)
  // More than 3 items leave at least one on either side of the page read next, which is items 1
  // and 2 counted from 0.
  expect(all.length).toBeGreaterThan(3)
  expect(await read(2, 1)).toEqual(all.slice(1, 3))
  const media = all.flatMap(({ feedback }) => feedback.mediaUrls ?? [])
  expect(media).not.toEqual([])
  // The list was checked not to be empty, so the loop does run; the address is passed as the
  // message to name a failing one.
  for (const url of new Set(media)) expect((await fetch(url)).status, url).toBe(200)
})

test('a client takes a workout lightly, and the trainer learns why', async ({ signIn }) => {
  const client = await signIn('client')
  const { id, trainingDays } = await readActiveProgram(client)
  const session = { trainingDayId: trainingDays[0]?.id ?? '', recordedDate: '2021-03-01' }
  const readDeloads = async () => {
    const { workoutDeloads = [] } = await readActiveProgram(client)
    return workoutDeloads.filter(({ recordedDate }) => recordedDate === session.recordedDate)
  }
  const deload = { ...session, reasonId: 3 }
  expect(await statusOf(client.post(`my/program/${id}/deload`, deload))).toBe(204)
  expect(await readDeloads()).toEqual([deload])
  const trainer = await signIn('trainer')
  const readNews = async () => (await trainer.get('notifications?page=1&pageSize=5')).text()
  expect(await readNews()).toContain('общее утомление')
  // A second deload for the same session replaces the first: the news keeps its heading but loses
  // the earlier reason.
  await client.post(`my/program/${id}/deload`, { ...deload, reasonId: 1 })
  expect(await readNews()).not.toContain('общее утомление')
  expect(await readNews()).toContain('Разгрузочная тренировка')
  // Completion takes the session from the query, not from a body, and removes both the deload and
  // its news.
  expect(await statusOf(client.post(`my/program/${id}/deload/complete?${query(session)}`))).toBe(
    204,
  )
  expect(await readDeloads()).toEqual([])
  expect(await readNews()).not.toContain('Разгрузочная тренировка')
})
