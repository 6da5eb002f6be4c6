/*
 * Follows workout results from the screen through the offline queue to a fake service and back.
 * `answer` plays the service on the shared `stored`, `received` and `isListDown`, which
 * `openWorkout` resets, so each test calls it first. `holdQueue` keeps writes on the device until
 * a test has looked at the waiting state and releases them. Queue, storage and queries settle in
 * their own time, hence the many `expect.poll`.
 */
import { deleteDB } from 'idb'
import { expect, test } from 'vitest'

import {
  describeWrites,
  enqueueOutboxOp,
  getOpsForScope,
  onDelivery,
  requestOutboxSync,
  startOutboxSync,
} from '@/core/outbox'
import { keepFile } from '@/core/uploads/keptFiles'
import type { NewWorkoutResult, PerformedExercise, WorkoutResultChange } from '@/domain/workout'
import { openScreen } from '@/testing/fakeService'
import { openSession, signInAsTrainer } from '@/testing/fakeSession'

import { useDayResults } from './dayResults'
import { toDraftKey, toExercisePlace } from './drafts/storage'
import { lateVideos } from './lateVideos'
import { workoutWrites } from './offlineWrites'
import { useRecording } from './recording'
import { useResultWrites } from './results/resultWrites'
import { clientScope } from './scope'
import { startLateVideos } from './sendLateVideos'

const LIST = 'my/workout-results/day-results?programId=program&trainingDayId=day'
const setsOf = (reps: number) => [{ setNumber: 1, reps }] as unknown as WorkoutResultChange['sets']
const squat: NewWorkoutResult = {
  programId: 'program',
  trainingDayId: 'day',
  exerciseEntryId: 'squat',
  recordedDate: '2030-05-01',
  deloadReasonId: null,
}

/** The day's results in the fake service, and the requests it received. */
let stored: Record<string, unknown>[]
let received: [path: string, body: Record<string, unknown>][]
let isListDown: boolean

function answer(path: string, body: unknown): Response | undefined {
  // Reads of the list return before the log below, so they don't disturb the tests that count or
  // index `received`.
  if (path === LIST) return isListDown ? new Response(null, { status: 500 }) : Response.json(stored)
  const sent = body as Record<string, unknown>
  received.push([path, sent])
  if (path !== 'my/workout-results') {
    // A correction or an attachment is merged into every stored result, whatever id its path
    // names. That is enough because the tests store one result at most.
    stored = stored.map((result) => ({ ...result, ...sent }))
    return undefined
  }
  // The service holds one result here and refuses to create a second; the last test relies on this
  // conflict.
  if (stored.length > 0)
    return Response.json({ code: 'WorkoutResults.AlreadyExists' }, { status: 409 })
  stored.push({ ...sent, id: 'stored', status: 'Completed', createdOnUtc: '2030-05-01T10:00:00Z' })
  return Response.json('stored', { status: 201 })
}

describeWrites([workoutWrites])

async function openWorkout() {
  stored = []
  received = []
  isListDown = false
  // The queue lives in IndexedDB and would carry writes over from an earlier test.
  await deleteDB('palvano-outbox')
  const { auth } = await signInAsTrainer(answer)
  const { result, queryClient } = await openScreen(() => ({
    recording: useRecording(clientScope),
    results: useDayResults(clientScope, 'program', 'day').data,
  }))
  // Registered before the sync starts, so that no delivery gets past `keepDelivered`, which keeps
  // a sent result on show.
  onDelivery((...delivered) => void useResultWrites().keepDelivered(...delivered))
  startOutboxSync(auth, queryClient)
  // Waits for the first, empty list, so that what a test sees later comes from its own writes.
  await expect.poll(() => result.results.value).toEqual([])
  const read = () => result.results.value?.[0]
  return {
    auth,
    queryClient,
    record: result.recording.record,
    read,
    // `shown` defaults to what the screen holds at the moment of the call; a test can pass an
    // older snapshot instead. When nothing is shown, nothing is corrected.
    correct: (reps: number, shown = read()) =>
      shown && result.recording.correct(squat, shown, { sets: setsOf(reps), note: '' }),
  }
}

/** Holds the queue's lock like another tab that sends, so that this one sends nothing. */
async function holdQueue(): Promise<() => Promise<void>> {
  let release = (): void => undefined
  // The lock lasts until `held` settles, because the lock's callback returns it. The promise below
  // resolves only once the lock is granted, so the caller goes on with the queue already blocked.
  const held = new Promise<void>((resolve) => (release = resolve))
  await new Promise<void>((resolve) => {
    void navigator.locks.request('palvano-outbox-drain', () => {
      resolve()
      return held
    })
  })
  return async () => {
    release()
    // One request may come too early, so the sync is asked for until it reports more than zero.
    await expect.poll(requestOutboxSync).toBeGreaterThan(0)
  }
}

test('a result stays "В очереди" until the list was read again, and is corrected all the while', async () => {
  const { auth, record, correct, read } = await openWorkout()
  const send = await holdQueue()
  await record({ ...squat, sets: setsOf(8) })
  await expect.poll(read).toMatchObject({ sets: [{ reps: 8 }], queued: { state: 'waiting' } })
  await correct(9)
  await expect.poll(read).toMatchObject({ sets: [{ reps: 9 }] })
  const shownBefore = read()

  // With the list failing, the screen can learn of the delivery only from what this device kept,
  // so the result has to stay marked as delivered.
  isListDown = true
  await send()
  // One request with 9 repetitions: the correction changed the waiting write itself, and the 8
  // never left the device.
  expect(received).toMatchObject([['my/workout-results', { status: 1, sets: [{ reps: 9 }] }]])
  expect(await getOpsForScope(auth.durableAuthorizationScopeId ?? '')).toEqual([])
  await expect.poll(read).toMatchObject({
    id: 'stored',
    sets: [{ reps: 9 }],
    queued: { state: 'delivered' },
  })

  // With the first write's id the service takes the correction as its newer version, not as a late write.
  const [, first] = received[0] ?? []
  await correct(10)
  await requestOutboxSync()
  expect(received[1]).toMatchObject([
    'my/workout-results/stored',
    { sets: [{ reps: 10 }], clientOperationId: first?.clientOperationId },
  ])

  isListDown = false
  // The screen still shows the result as it was before the delivery.
  await correct(11, shownBefore)
  // The snapshot names a write that has already left the queue, so the correction must reach the
  // stored result instead.
  await requestOutboxSync()
  await expect.poll(read).toMatchObject({ id: 'stored', sets: [{ reps: 11 }] })
  await expect.poll(() => read()?.queued).toBeUndefined()
})

test('a video that is uploaded before its result joins it later', async () => {
  const { auth, record, queryClient } = await openWorkout()
  const key = toDraftKey(auth.durableAuthorizationScopeId ?? '', {
    mode: 'client',
    programId: 'program',
    dayId: 'day',
    date: squat.recordedDate,
  })
  // The film is uploaded already, as its storage key shows, but there is no result yet that it
  // could be attached to.
  await keepFile({
    stagedId: 'film',
    name: 'film.mp4',
    mimeType: 'video/mp4',
    size: 9,
    place: toExercisePlace(key, 'squat'),
    keptAt: new Date().toISOString(),
    content: new File(['film'], 'film.mp4'),
    isLate: true,
    upload: { id: '', key: 'videos/film' },
  })
  const send = await holdQueue()
  await record({ ...squat, sets: setsOf(8) })
  startLateVideos(queryClient)
  // While the lock is held the result has no id on the service, so the video must wait. After the
  // release it goes to the attachments of `stored` and leaves the list.
  await expect.poll(() => lateVideos.value).toHaveLength(1)
  await send()
  await expect
    .poll(() => received.map(([path]) => path))
    .toContain('my/workout-results/stored/attachments')
  await expect.poll(() => lateVideos.value).toEqual([])
})

test('what has arrived is there after a reload too, when the list can’t be read again', async () => {
  await openWorkout()
  isListDown = true
  const op = await enqueueOutboxOp({
    identityId: 'anna',
    authorizationScopeId: 'scope',
    path: 'my/workout-results/skip',
    body: squat,
    dedupeKey: 'squat',
    capturedAt: '2030-05-01T10:00:00.000Z',
  })
  // Stands for a delivery, with the id that the service would have answered.
  await useResultWrites().keepDelivered({ op, serverId: 'stored' }, true)

  // A new session and a new screen play the reload: only what was written to storage can still be
  // there.
  await openSession()
  const { result, queryClient } = await openScreen(
    () => useDayResults(clientScope, 'program', 'day').data,
  )
  const earlier = { id: 'earlier', exerciseEntryId: 'squat', recordedDate: '2030-04-24' }
  const queryKey = clientScope.keys.dayResults('program', 'day')
  // The cached list is dated long before the delivery, so it can't pass for one that includes it.
  // The kept result has to appear beside `earlier`.
  queryClient.setQueryData(queryKey, [earlier], { updatedAt: Date.parse('2024-05-01') })
  await expect
    .poll(() => result.value)
    .toMatchObject([earlier, { id: 'stored', status: 'Skipped', queued: { state: 'delivered' } }])
})

test.each([
  ['the same', 8, true],
  ['other sets', 9, false],
])('a library exercise that an earlier try has recorded: %s', async (_, reps, isDone) => {
  const { record } = await openWorkout()
  const performedExercise = { exerciseName: 'Жим' } as PerformedExercise
  // The stored result has 8 repetitions. Recording 8 again meets the conflict and still succeeds,
  // since the sets are equal; recording 9 fails. Either way a single request is sent.
  stored.push({ ...squat, id: 'stored', performedExercise, sets: setsOf(8) })
  const substitution = { adHocExerciseId: 'press', substitutionReason: 'Занято', performedExercise }
  const outcome = record({ ...squat, sets: setsOf(reps), substitution }).then(
    () => true,
    () => false,
  )
  expect(await outcome).toBe(isDone)
  expect(received).toHaveLength(1)
})
