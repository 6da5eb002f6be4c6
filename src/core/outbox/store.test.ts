/*
 * Exercises the store and the transitions together on an IndexedDB database that is deleted before
 * each test. Most tests enqueue a write, change it through a transition or a second write, and
 * compare what is stored. Revisions show how many changes a write has been through. The kind
 * described below applies to all tests: paths that start with `films` may refer to videos, whose
 * deadline is 30 days after capture.
 */
import { deleteDB, openDB } from 'idb'
import { afterEach, beforeEach, expect, test, vi } from 'vitest'

import { describeWrites } from './kinds'
import {
  compareAndSwapOpForOwner,
  enqueueOutboxOp,
  getAllOps,
  getOp,
  getOpsForScope,
  removeOp,
  updateOpIfRevision,
  type OutboxWrite,
} from './store'
import {
  expireStaleMediaOps,
  markOpFailed,
  markOpSyncing,
  outboxBackoffMs,
  recoverStaleSyncingOps,
  retryFailedOps,
} from './transitions'
import type { OutboxOp } from './types'

const DAY = 24 * 60 * 60 * 1000
/**
 * Files expire after 720 hours, which is 30 days: `daysAgo(29)` leaves one day, `daysAgo(31)` is
 * past the deadline.
 */
const daysAgo = (days: number): string => new Date(Date.now() - days * DAY).toISOString()

/**
 * Scope and key are the same by default, so a second `write()` replaces the first unless a test
 * changes one of them.
 */
const write = (changes: Partial<OutboxWrite> = {}): OutboxWrite => ({
  identityId: 'anna',
  authorizationScopeId: 'scope',
  path: 'films/squat',
  body: { note: 'первый' },
  dedupeKey: 'squat',
  capturedAt: new Date().toISOString(),
  ...changes,
})

const MEDIA_EXPIRED_MESSAGE = 'Прикрепите видео заново'

describeWrites([
  {
    isOwn: (path) => path.startsWith('films'),
    files: {
      listStorageKeys: ({ body }) => (body as { videos?: string[] }).videos ?? [],
      expiredMessage: MEDIA_EXPIRED_MESSAGE,
    },
  },
])

const withVideos = (...videos: string[]) => ({ videos })

async function reload({ opId }: OutboxOp): Promise<OutboxOp> {
  const op = await getOp(opId)
  if (!op) throw new Error('The write is gone')
  return op
}

beforeEach(() => deleteDB('palvano-outbox'))
// Restored here and not in the test, so that a failed expectation doesn't leave the later tests
// with a shifted date.
afterEach(() => vi.useRealTimers())

test('a newer write takes the place of an older one, whatever became of that', async () => {
  const first = await enqueueOutboxOp(write())
  await markOpFailed(first.opId, { message: 'Нет такой программы' }, first.revision)
  // Storing gave revision 1 and the failure 2, so this makes 3. The failure's message is cleared,
  // but its attempt still counts.
  const second = await enqueueOutboxOp(write({ body: { note: 'второй' } }))
  expect(second).toMatchObject({
    opId: first.opId,
    body: { note: 'второй' },
    status: 'pending',
    attempts: 1,
    lastError: null,
    nextRetryAt: 0,
    revision: 3,
  })
  // The key is the same, but keys are compared within a scope only, so this adds a second write.
  await enqueueOutboxOp(write({ authorizationScopeId: 'another scope' }))
  expect(await getAllOps()).toHaveLength(2)
  expect(await getOpsForScope('scope')).toEqual([second])
})

test('simultaneous writes of several hands leave one, with the last content', async () => {
  const notes = Array.from({ length: 30 }, (_, index) => index)
  // Each call looks for the existing write and stores its own in one transaction, so none
  // overwrites a state it hasn't seen: one insertion and 29 replacements give revision 30.
  const stored = await Promise.all(notes.map((note) => enqueueOutboxOp(write({ body: { note } }))))
  expect(new Set(stored.map(({ opId }) => opId)).size).toBe(1)
  expect(await getAllOps()).toMatchObject([{ body: { note: 29 }, revision: 30 }])
})

test('what was decided about an older revision changes nothing', async () => {
  const op = await enqueueOutboxOp(write())
  const syncing = await markOpSyncing(op.opId, op.revision)
  expect(syncing).toMatchObject({ status: 'syncing', revision: 2 })
  const replaced = await enqueueOutboxOp(write({ body: { note: 'пока отправлялось' } }))
  // A replacement is built from the new write, not from a copy of the stored one, so traces of the
  // running request disappear.
  expect(replaced).not.toHaveProperty('syncingStartedAt')

  // Revision 2 is what the sender holds. If its answer could delete revision 3, the content
  // entered meanwhile would never be sent.
  expect(await removeOp(op.opId, 2)).toBe(false)
  expect(await updateOpIfRevision(op.opId, 2, (op) => op)).toBeUndefined()
  // The update also tries to give the write to another owner. `revise` undoes that, so only the
  // body and the revision differ in `updated` below.
  const swap = (identityId: string, revision: number, opId = op.opId) =>
    compareAndSwapOpForOwner(identityId, 'scope', opId, revision, (op) => ({
      ...op,
      identityId: 'boris',
      authorizationScopeId: 'another scope',
      body: { note: 'исправлено' },
    }))
  expect(await swap('anna', 2)).toEqual({ kind: 'revision-mismatch', currentRevision: 3 })
  // The revision is right here, but the owner is compared first.
  expect(await swap('boris', 3)).toEqual({ kind: 'owner-mismatch' })
  expect(await swap('anna', 3, 'unknown')).toEqual({ kind: 'not-found' })
  expect(await reload(op)).toEqual(replaced)

  const body = { note: 'исправлено' }
  const updated = { ...replaced, body, revision: 4 }
  expect(await swap('anna', 3)).toEqual({ kind: 'updated', op: updated })
  expect(await removeOp(op.opId, 4)).toBe(true)
  expect(await getAllOps()).toEqual([])
})

// Each row has a label, a write stored beforehand or null, the write under test, and what must be
// stored. In the row with 20 days, `a` keeps its first deadline, ten days from now, although the
// newer write is dated 2099; `b` is fresh and gets 2099-01-01 plus 30 days. An expired write stays
// expired when its video is merely left out: only a fresh file revives it.
test.each<[string, Partial<OutboxWrite> | null, Partial<OutboxWrite>, Partial<OutboxOp>]>([
  [
    'a video recorded too long ago',
    null,
    { body: withVideos('a'), capturedAt: daysAgo(31) },
    { status: 'expired', lastError: MEDIA_EXPIRED_MESSAGE },
  ],
  [
    'the same body elsewhere',
    null,
    { body: withVideos('a'), capturedAt: daysAgo(31), path: 'notes' },
    { status: 'pending' },
  ],
  [
    'a video that nobody has just uploaded',
    { body: withVideos('a') },
    { body: withVideos('a', 'b') },
    { status: 'expired' },
  ],
  [
    'a video uploaded just now',
    { body: withVideos('a'), capturedAt: daysAgo(20) },
    { body: withVideos('a', 'b'), capturedAt: '2099-01-01T00:00:00.000Z', freshMediaKeys: ['b'] },
    {
      status: 'pending',
      mediaReplayDeadlines: [
        { storageKey: 'a', expiresAt: expect.stringMatching(/^(?!2099)/) },
        { storageKey: 'b', expiresAt: '2099-01-31T00:00:00.000Z' },
      ],
    },
  ],
  [
    'an expired write without the video',
    { body: withVideos('a'), capturedAt: daysAgo(31) },
    { body: {} },
    { status: 'expired' },
  ],
  [
    'an expired write with a new video',
    { body: withVideos('a'), capturedAt: daysAgo(31) },
    { body: withVideos('b'), freshMediaKeys: ['b'] },
    { status: 'pending', lastError: null },
  ],
])('media: %s', async (_, earlier, later, expected) => {
  if (earlier) await enqueueOutboxOp(write(earlier))
  expect(await enqueueOutboxOp(write(later))).toMatchObject(expected)
})

test('a deadline that passes in the queue is noticed, also by a retry', async () => {
  const body = withVideos('a')
  const waiting = await enqueueOutboxOp(write({ body, capturedAt: daysAgo(29) }))
  // Needs its own key, or it would replace `waiting`.
  const refused = await enqueueOutboxOp(
    write({ body, capturedAt: daysAgo(29), dedupeKey: 'bench' }),
  )
  await markOpFailed(refused.opId, { message: 'Нет' }, refused.revision)
  // Has no videos, so no deadline can expire it later.
  const silent = await enqueueOutboxOp(write({ dedupeKey: 'news', visibility: 'silent' }))
  await markOpFailed(silent.opId, { message: 'Нет' }, silent.revision)
  expect(await expireStaleMediaOps('scope')).toBe(0)

  // The videos are now 31 days old. Only `Date` is faked, so that timers the database may depend
  // on keep running.
  vi.useFakeTimers({ toFake: ['Date'], now: Date.now() + 2 * DAY })
  // The refused write passes the filter but expires instead of being retried, so it isn't counted.
  // The silent one is left out by the filter and stays failed.
  expect(await retryFailedOps('scope', (op) => op.visibility === 'visible')).toBe(0)
  expect(await reload(refused)).toMatchObject({ status: 'expired' })
  expect(await reload(silent)).toMatchObject({ status: 'failed' })
  // Counts `waiting` alone, since the refused write has expired already.
  expect(await expireStaleMediaOps('scope')).toBe(1)
  expect(await reload(waiting)).toMatchObject({ status: 'expired' })
  expect(await retryFailedOps('scope')).toBe(1)
  expect(await reload(silent)).toMatchObject({ status: 'pending', nextRetryAt: 0, attempts: 1 })
})

test('without locks, a write that a closed tab was sending goes back to the queue after a while', async () => {
  const op = await enqueueOutboxOp(write())
  const syncing = await markOpSyncing(op.opId, op.revision)
  const startedAt = syncing?.syncingStartedAt ?? 0
  await recoverStaleSyncingOps(false, startedAt + 119_000)
  expect(await reload(op)).toEqual(syncing)
  // The limit of two minutes is inclusive: 119 seconds are too few, 120 are enough. An interrupted
  // attempt doesn't count as a failure, so `attempts` stays 0.
  await recoverStaleSyncingOps(false, startedAt + 120_000)
  expect(await reload(op)).toMatchObject({ status: 'pending', attempts: 0 })

  await updateOpIfRevision(op.opId, undefined, (op) => ({ ...op, status: 'syncing' }))
  await recoverStaleSyncingOps(false, startedAt)
  expect(await reload(op)).toMatchObject({ status: 'syncing', syncingStartedAt: startedAt })
  // By this clock the sending began a day in the future, as after the device's time was set back.
  // Waiting for that time to come would block the write.
  await recoverStaleSyncingOps(false, startedAt - DAY)
  expect(await reload(op)).toMatchObject({ status: 'pending' })
})

// Each row has the number of failures and the bounds in milliseconds. The lower bound is two to
// that power in seconds, the upper a fifth more, both capped at five minutes: 1 gives 2 to 2.4 s,
// 8 gives 256 to 300 s instead of 307.2, and 9 would give 512 s. With 2,000 the power is
// `Infinity` in JavaScript, and the cap must still hold.
test.each([
  [1, 2_000, 2_400],
  [8, 256_000, 300_000],
  [9, 300_000, 300_000],
  [2_000, 300_000, 300_000],
])('after %i failures it waits %i to %i ms', (attempts, from, to) => {
  // The delay may differ from call to call, so the bounds are checked on many.
  const delays = Array.from({ length: 50 }, () => outboxBackoffMs(attempts))
  expect(Math.min(...delays)).toBeGreaterThanOrEqual(from)
  expect(Math.max(...delays)).toBeLessThanOrEqual(to)
})

test('a lost connection is opened again, and an unreadable database tells so', async () => {
  const op = await enqueueOutboxOp(write())
  const log = vi.spyOn(console, 'error').mockReturnValue()

  const later = await openDB('palvano-outbox', 2) // needs the page to close its connection
  // The database now has a higher version than the store asks for, so opening it again fails.
  await expect(getAllOps()).rejects.toThrow(/version/)
  expect(log.mock.calls).toMatchObject([['[outbox] getAllOps failed after reconnect', {}, {}]])
  log.mockClear()
  await expect(enqueueOutboxOp(write())).rejects.toThrow(/version/)
  expect(log.mock.calls).toMatchObject([['[outbox] upsertOpByDedupe failed', {}]])

  // An open connection would keep the deletion waiting.
  later.close()
  await deleteDB('palvano-outbox')
  log.mockClear()
  expect(await getAllOps()).toEqual([])

  // Some browsers close connections without a `close` event.
  const close = IDBDatabase.prototype.close
  // The spy calls the real method except where it is replaced for one call. The first transaction
  // thus fails as on a closed connection, and the next one must succeed on a new connection,
  // without an error reaching the caller or the log.
  const transaction = vi.spyOn(IDBDatabase.prototype, 'transaction')
  for (const use of [() => enqueueOutboxOp(write()), () => getAllOps()]) {
    transaction.mockImplementationOnce(function (this: IDBDatabase) {
      close.call(this)
      throw new DOMException('The database connection is closing', 'InvalidStateError')
    })
    await use()
  }
  // The first write went with the deleted database; this one was stored by the loop.
  expect(await getAllOps()).toMatchObject([{ body: op.body }])
  expect(log).not.toHaveBeenCalled()
})

test('a write that cannot be stored leaves the earlier one as it was', async () => {
  const op = await enqueueOutboxOp(write())
  vi.spyOn(console, 'error').mockReturnValue()
  // IndexedDB can't clone a function, so `put` fails inside the transaction. `enqueueOutboxOp`
  // passes bodies through `toPlainData` first, but updates don't.
  const broken = updateOpIfRevision(op.opId, op.revision, (op) => ({ ...op, body: () => 1 }))
  await expect(broken).rejects.toThrow(/clone/)
  expect(await getAllOps()).toEqual([op])
})
