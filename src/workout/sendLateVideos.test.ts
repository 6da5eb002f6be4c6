/*
 * Runs the late-video sender against a fake upload service and a fake storage. `keepFilm` puts a
 * film on the device as if its exercise had been recorded without a connection, `startLateVideos`
 * begins a pass, and an empty `listKeptFiles` shows that the film was uploaded and attached.
 * `beforeEach` renews the request log, the service and the identity scope that the tests share.
 * Most waiting is done by polling, as passes run in the background.
 */
import { QueryClient } from '@tanstack/vue-query'
import { beforeEach, expect, test, vi } from 'vitest'
import { nextTick } from 'vue'

import { describeWrites, dropOps, enqueueOutboxOp } from '@/core/outbox'
import { forgetFiles, keepFile, listKeptFiles } from '@/core/uploads/keptFiles'
import { startFakeStorage } from '@/testing/fakeStorage'
import { startFakeUploadService } from '@/testing/fakeUploadService'

import { toDraftKey, toExercisePlace, type DraftPlace } from './drafts/storage'
import { lateVideos } from './lateVideos'
import { workoutWrites } from './offlineWrites'
import { startLateVideos } from './sendLateVideos'

/**
 * The same day in two shapes: `day` for the place of a draft, `ids` for a request body. Both must
 * agree with `stored`, or a film wouldn't find its result.
 */
const day = { programId: 'program', dayId: 'day', date: '2030-05-01' }
const ids = { programId: 'program', trainingDayId: 'day', recordedDate: day.date }
const stored = { id: 'stored', exerciseEntryId: 'squat', recordedDate: day.date }

let scope: string
let requests: [path: string, body: unknown][]
let grants: Awaited<ReturnType<typeof startFakeUploadService>>['service']

describeWrites([workoutWrites])

beforeEach(async () => {
  // Kept files outlive a test, so those of the one before have to go first.
  await forgetFiles(() => true)
  requests = []
  // The program supplies the client of a trainer's film, and the second path the result that a
  // squat film joins.
  const answers: Record<string, object> = {
    'programs/program': { clientId: 'anna' },
    'programs/program/days/day/results': [stored],
  }
  const { auth, service } = await startFakeUploadService((path, body) => {
    requests.push([path, body])
    return answers[path] && Response.json(answers[path])
  })
  grants = service
  scope = auth.durableAuthorizationScopeId ?? ''
  startFakeStorage((upload) => upload.answer(204))
})

async function keepFilm(mode: DraftPlace['mode'], entryId: string, changes = {}): Promise<void> {
  const content = new File(['film'], 'film.mp4', { type: 'video/mp4' })
  const { name, size, type: mimeType } = content
  // `isLate` makes the film eligible for sending without `letVideosFollow`, and a fresh `keptAt`
  // keeps it from counting as abandoned. `changes` come last so that a test can override any
  // field.
  await keepFile({
    stagedId: crypto.randomUUID(),
    name,
    size,
    mimeType,
    content,
    isLate: true,
    place: toExercisePlace(toDraftKey(scope, { ...day, mode }), entryId),
    keptAt: new Date().toISOString(),
    ...changes,
  })
}

async function comeToFront(): Promise<void> {
  // The watcher reacts to a change to visible, so the page is hidden first. Without the tick after
  // each state, both changes could merge and go unnoticed.
  for (const state of ['hidden', 'visible'] as const) {
    vi.spyOn(document, 'visibilityState', 'get').mockReturnValue(state)
    document.dispatchEvent(new Event('visibilitychange'))
    await nextTick()
  }
}

test('a trainer’s film that was uploaded as her own is uploaded anew for the client', async () => {
  // With no `clientId`, the trainer's film is assigned through the program: the old upload is
  // forgotten, the grant names `anna`, and the attached key is `files/1` instead of `files/own`.
  await keepFilm('trainer', 'squat', { upload: { id: '', key: 'files/own' } })
  startLateVideos(new QueryClient())
  await expect.poll(listKeptFiles).toEqual([])
  expect(grants.requests).toMatchObject([{ targetClientId: 'anna' }])
  const attached = requests.filter(([path]) => path === 'workout-results/stored/attachments')
  expect(attached).toMatchObject([[expect.any(String), { storageKey: 'files/1' }]])
})

test('a film that fails is tried after a pause, and when its page comes to the front', async () => {
  const { grant } = grants
  grants.grant = () => new Response(null, { status: 500 })
  // The client is given, so the pass goes to the grant without reading the program.
  await keepFilm('trainer', 'squat', { clientId: 'anna' })
  vi.useFakeTimers({ toFake: ['setTimeout', 'clearTimeout', 'Date'] })
  startLateVideos(new QueryClient())
  await vi.waitFor(() => expect(grants.requests).toHaveLength(1))
  // After 20 seconds there must be no second attempt; then the clock moves in steps of 10 seconds
  // until there is one, which leaves the exact pause open.
  await vi.advanceTimersByTimeAsync(20_000)
  expect(grants.requests).toHaveLength(1)
  await vi.waitFor(async () => {
    await vi.advanceTimersByTimeAsync(10_000)
    expect(grants.requests).toHaveLength(2)
  })
  // The clock is no longer pushed forward, so it is coming to the front that starts the successful
  // pass, not the end of a pause.
  vi.useRealTimers()
  grants.grant = grant
  await comeToFront()
  await expect.poll(listKeptFiles).toEqual([])
})

test('a film whose upload breaks off as its page comes to the front is sent at once', async () => {
  const { grant } = grants
  let breakOff = (): void => undefined
  // The grant stays unanswered until `breakOff` is called, which holds the pass open while the
  // page comes to the front.
  grants.grant = () =>
    new Promise((resolve) => {
      breakOff = () => resolve(new Response(null, { status: 500 }))
    })
  await keepFilm('trainer', 'squat', { clientId: 'anna' })
  startLateVideos(new QueryClient())
  await vi.waitFor(() => expect(grants.requests).toHaveLength(1))
  await comeToFront()
  // Restored before the failure is released, so the next attempt succeeds. It has to come from the
  // request made during the pass, as the regular pause would outlast the poll.
  grants.grant = grant
  breakOff()
  await expect.poll(listKeptFiles).toEqual([])
})

test.each([
  ['at once', [403], 'Ошибка загрузки файла (403)'],
  ['when its grant was old', [503, 403], undefined],
])('a film that the storage refuses %s', async (_, statuses, refusal) => {
  const uploads = startFakeStorage((upload) => upload.answer(statuses.shift() ?? 403))
  await keepFilm('client', 'squat')
  // Read before the start, because each upload shifts a status off the array: one upload is
  // expected for `[403]`, two for `[503, 403]`. In the second case the film stays without a
  // refusal.
  const count = statuses.length
  startLateVideos(new QueryClient())
  await vi.waitFor(() => expect(uploads).toHaveLength(count))
  await navigator.locks.request('palvano-late-videos', () => undefined) // waits for the end of the pass
  expect((await listKeptFiles()).map((film) => film.refusal)).toEqual([refusal])
})

test('with a refused result its waiting films are given up, and no others', async () => {
  // Films with a refusal are shown in `lateVideos` but not sent, so both are still there when the
  // result is dropped.
  await keepFilm('client', 'squat', { refusal: 'Нет' })
  await keepFilm('client', 'bench', { refusal: 'Нет' })
  startLateVideos(new QueryClient())
  await expect.poll(() => lateVideos.value).toHaveLength(2)
  const op = await enqueueOutboxOp({
    identityId: 'marina',
    authorizationScopeId: scope,
    path: 'my/workout-results',
    body: { ...ids, exerciseEntryId: 'squat' },
    dedupeKey: 'squat',
    capturedAt: new Date().toISOString(),
  })
  await dropOps([op])
  expect(await listKeptFiles()).toMatchObject([{ place: expect.stringContaining(':bench') }])
  // The shown list is refreshed by a signal after the files are gone, hence the poll.
  await expect.poll(() => lateVideos.value).toHaveLength(1)
})
