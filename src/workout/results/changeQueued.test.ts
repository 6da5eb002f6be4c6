/*
 * Runs corrections and video removals against the outbox's IndexedDB database and reads the stored
 * operation back. Each case queues a write, changes it through `changeQueued` or
 * `dropQueuedVideo`, and compares what `getOp` returns. States that a refusal by the service would
 * leave behind are set directly with `compareAndSwapOpForOwner`. The database is deleted before
 * each test, since most writes here share a dedupe key.
 */
import { deleteDB } from 'idb'
import { beforeEach, expect, test } from 'vitest'

import { compareAndSwapOpForOwner, describeWrites, enqueueOutboxOp, getOp } from '@/core/outbox'
import type { WorkoutResultChange } from '@/domain/workout'

import { workoutWrites } from '../offlineWrites'
import { changeQueued, dropQueuedVideo } from './changeQueued'
import { MEDIA_EXPIRED_MESSAGE, readBody } from './queuedWrite'

const anna = { identityId: 'anna', authorizationScopeId: 'scope' }
const place = {
  programId: 'program',
  trainingDayId: 'day',
  exerciseEntryId: 'squat',
  recordedDate: '2030-05-01',
}
const video = (storageKey: string) => ({ storageKey, contentType: 'video/mp4', fileSize: 9 })
const sets = [{ setNumber: 1, reps: 9 }] as unknown as WorkoutResultChange['sets']
const replacement = { allowedSubstitutionId: 'goblet', substitutionReason: 'Занята стойка' }
const skipped = { isSkipped: true }
/**
 * Old enough for a video write captured then to count as expired, with no need to move the clock.
 */
const LONG_AGO = '2020-05-01T10:00:00.000Z'

describeWrites([workoutWrites])
beforeEach(() => deleteDB('palvano-outbox'))

const enqueue = (path: string, body: object, capturedAt = new Date().toISOString()) =>
  enqueueOutboxOp({
    ...anna,
    path: `my/workout-results${path}`,
    body: { ...place, ...body },
    dedupeKey: `my/workout-results${path}|program|day|squat|2030-05-01`,
    capturedAt,
  })

// Columns: name, path and body before, the change, path and body after. A change without sets gets
// the empty list from the call below: `{}` on a planned completion still becomes a record with
// status 1 and `sets: []`, while a skip with only a note stays a skip, because it needs at least
// one set to turn into a record.
test.each<[string, string, object, Partial<WorkoutResultChange>, string, object]>([
  ['a skip becomes a record', '/skip', {}, { sets }, '', { status: 1, sets }],
  ['a skip stays one without sets', '/skip', {}, { note: 'Болит' }, '/skip', { note: 'Болит' }],
  [
    'a record whose sets were emptied becomes a skip',
    '',
    { status: 1, sets },
    skipped,
    '/skip',
    {},
  ],
  [
    'a completion becomes a record of what replaced the exercise',
    '/complete-from-prescription',
    replacement,
    { sets },
    '',
    { status: 1, sets, ...replacement },
  ],
  [
    'a completion whose sets were emptied is not filled in again',
    '/complete-from-prescription',
    {},
    {},
    '',
    { status: 1, sets: [] },
  ],
  [
    'a completion that was a mistake becomes a skip',
    '/complete-from-prescription',
    {},
    skipped,
    '/skip',
    {},
  ],
  [
    'the prescribed exercise comes back',
    '',
    { ...replacement, sets },
    { sets, substitution: null },
    '',
    { allowedSubstitutionId: null, substitutionReason: null, performedExercise: null },
  ],
  [
    'a video joins the others',
    '',
    { sets, attachmentKeys: [video('a')] },
    { sets, newVideos: [video('b')] },
    '',
    { attachmentKeys: [video('a'), video('b')] },
  ],
])('%s', async (_, path, before, change, pathAfter, body) => {
  const { opId } = await enqueue(path, before)
  const isChanged = await changeQueued(
    anna,
    opId,
    { sets: [], note: '', ...change },
    'my/workout-results',
  )
  expect(isChanged).toBe(true)
  const changed = `my/workout-results${pathAfter}`
  // Path and key have to move together, since a later write replaces this one by its key. Body
  // fields that the table doesn't name aren't compared.
  expect(await getOp(opId)).toMatchObject({
    path: changed,
    body: { ...place, ...body },
    dedupeKey: `${changed}|program|day|squat|2030-05-01`,
    status: 'pending',
  })
})

test('an expired video has to be replaced; until then nothing changes', async () => {
  const { opId } = await enqueue('', { sets: [], attachmentKeys: [video('old')] }, LONG_AGO)
  const change = (changes: Partial<WorkoutResultChange>) =>
    changeQueued(anna, opId, { sets, note: '', ...changes }, 'my/workout-results')
  // The swap callback hands the operation back untouched and the error is thrown only after it, so
  // the sets stay empty.
  await expect(change({})).rejects.toThrow(MEDIA_EXPIRED_MESSAGE)
  expect(await getOp(opId)).toMatchObject({ status: 'expired', body: { sets: [] } })
  // A new video lifts the expiry; the old key is dropped instead of being kept beside it.
  await change({ newVideos: [video('new')] })
  expect(await getOp(opId)).toMatchObject({
    status: 'pending',
    lastError: null,
    body: { sets, attachmentKeys: [video('new')] },
  })
})

test('a video leaves only a write that does not go by itself, and an expired one can go then', async () => {
  const attachmentKeys = [video('a'), video('b')]
  const { opId } = await enqueue('', { sets, attachmentKeys })
  // A freshly queued write counts as waiting, so its videos stay put.
  await expect(dropQueuedVideo(anna, opId, 'a')).rejects.toThrow('уже отправляется')
  await compareAndSwapOpForOwner('anna', 'scope', opId, undefined, (op) => ({
    ...op,
    status: 'failed',
  }))
  await dropQueuedVideo(anna, opId, 'a')
  expect(await getOp(opId)).toMatchObject({
    status: 'failed',
    body: { sets, attachmentKeys: [video('b')] },
  })

  // Clears the first write, whose key the next one repeats.
  await deleteDB('palvano-outbox')
  const old = await enqueue('', { sets, attachmentKeys }, LONG_AGO)
  // Video b is still past its deadline, so the write stays expired.
  await dropQueuedVideo(anna, old.opId, 'a')
  expect(await getOp(old.opId)).toMatchObject({ status: 'expired' })
  // With no video left, nothing can expire: the write turns into a failed one, and the correction
  // below passes without a new video.
  await dropQueuedVideo(anna, old.opId, 'b')
  await changeQueued(anna, old.opId, { sets, note: '' }, 'my/workout-results')
  expect(await getOp(old.opId)).toMatchObject({ status: 'pending', body: { attachmentKeys: [] } })
})

test('nobody changes what somebody else has recorded', async () => {
  const { opId, body } = await enqueue('', { sets: [] })
  const boris = { identityId: 'boris', authorizationScopeId: 'another scope' }
  const change = changeQueued(boris, opId, { sets, note: '' }, 'my/workout-results')
  await expect(change).rejects.toThrow('identity changed')
  expect(await getOp(opId)).toMatchObject({ body, revision: 1 })
})

test('a correction that was refused as outdated is saved over what is there by now', async () => {
  const path = 'my/workout-results/stored'
  const seen = '2020-05-01T09:00:00.000Z'
  const body = { ...place, sets: [], clientCapturedAtUtc: seen }
  const write = { ...anna, method: 'PUT' as const, path, body, dedupeKey: path, capturedAt: seen }
  const { opId } = await enqueueOutboxOp(write)
  const save = () => changeQueued(anna, opId, { sets, note: '' }, 'my/workout-results')
  await save()
  // The time of the corrected version survives, as the PUT isn't marked obsolete yet.
  expect(await getOp(opId)).toMatchObject({ body: { sets, clientCapturedAtUtc: seen } })

  await compareAndSwapOpForOwner('anna', 'scope', opId, undefined, (op) => ({
    ...op,
    status: 'failed',
    isObsolete: true,
  }))
  // Taken before the save, so the new stamp can't be earlier; ISO strings in UTC sort by time.
  const now = new Date().toISOString()
  await save()
  const saved = await getOp(opId)
  expect(saved?.status).toBe('pending')
  expect(saved && readBody(saved).clientCapturedAtUtc).toSatisfy(
    (version: string) => version >= now,
  )
})
