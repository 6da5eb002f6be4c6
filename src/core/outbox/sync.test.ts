/*
 * Runs the outbox from end to end: writes go into the stored queue, a pass is requested, and a
 * fake `fetch` inside the API client notes each request and replies with whatever `answer` gives.
 * The tests share one reactive session, one query client and one installed sync, so they depend on
 * the first test, which installs it. Before each test the database, the session, `answer` and
 * `requests` are reset. Results are then read in three places: the list of requests, the number
 * that the pass resolves to, and the writes left in the store.
 */
import { QueryClient } from '@tanstack/vue-query'
import { deleteDB } from 'idb'
import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import { reactive } from 'vue'

import { markServerDegraded, markServerHealthy } from '../connectivity'
import { createApiClient, type IdentitySource } from '../http'
import { endIdentity } from '../identityChange'
import { CacheRefresh } from './cacheRefresh'
import { describeWrites } from './kinds'
import { startOutboxSync, type OutboxSession } from './start'
import { readOutboxStatus } from './status'
import { enqueueOutboxOp, getAllOps, type OutboxWrite } from './store'
import { requestOutboxSync } from './sync'
import { markOpSyncing, retryFailedOps } from './transitions'
import type { OutboxOp } from './types'

const MINUTE = 60_000

// Only paths that begin with `diary` make the `days` queries stale. The default `notes/…` paths
// match no kind here, so tests about the cache override the path.
describeWrites([{ isOwn: (path) => path.startsWith('diary'), listStaleKeys: () => [['days']] }])

function signIn(name: string): OutboxSession & IdentitySource {
  return reactive({
    user: { identityId: name },
    authorizationScopeId: `scope of ${name}`,
    durableAuthorizationScopeId: `scope of ${name}`,
    isAuthorizationScopeVerifiedOnline: true,
    accessToken: 'token',
    authMode: 'online' as const,
    whenReady: () => Promise.resolve(),
    whenConfirmed: () => Promise.resolve(),
    refreshToken: vi.fn<() => Promise<boolean>>().mockResolvedValue(true),
    handleAuthorizationScopeMismatch: () => undefined,
  })
}

const anna = signIn('anna')
/**
 * A copy, so that a test can sign somebody else in by assigning to `session` while `anna` keeps
 * the values to restore. The `refreshToken` mock is the same in both.
 */
const session = reactive({ ...anna })
const queryClient = new QueryClient()
/** Undefined answers with success. */
let answer: (request: string, body: unknown) => Response | Promise<Response> | undefined
let requests: string[]

const client = createApiClient({
  getAuth: () => session,
  prefixUrl: `${location.origin}/api/v1.0`,
  async fetch(request) {
    const [, path] = request.url.split('/api/v1.0/')
    const text = await request.text()
    // Noted before `answer` runs, so requests that fail or never get an answer are counted too.
    requests.push(`${request.method} ${path}`)
    // An empty body stays an empty string, since `JSON.parse('')` would throw.
    const body: unknown = text && JSON.parse(text)
    return (await answer(`${request.method} ${path}`, body)) ?? new Response(null, { status: 204 })
  },
})

// Has to stay the first test: until `startOutboxSync` has run, nothing is installed and a request
// resolves to 0. All later tests use the sync started here.
test('nothing is sent before the application has started', async () => {
  await expect(requestOutboxSync()).resolves.toBe(0)
  startOutboxSync(session, queryClient, client)
})

afterEach(() => vi.useRealTimers())

beforeEach(async () => {
  // Comes before `requests` is emptied, so whatever this pass still sends isn't counted in the
  // next test.
  await requestOutboxSync()
  await deleteDB('palvano-outbox')
  Object.assign(session, anna)
  // Whatever goes past the client's own `fetch` fails like a lost connection.
  vi.stubGlobal('fetch', () => Promise.reject(new TypeError('Failed to fetch')))
  markServerHealthy()
  answer = () => undefined
  requests = []
})

/**
 * Grows by a millisecond with each write and is never reset, so writes get distinct times in the
 * order of their `enqueue` calls unless a test overrides `capturedAt`.
 */
let captured = Date.parse('2030-05-01T10:00:00.000Z')

function enqueue(dedupeKey: string, changes: Partial<OutboxWrite> = {}): Promise<OutboxOp> {
  captured += 1
  return enqueueOutboxOp({
    identityId: 'anna',
    authorizationScopeId: 'scope of anna',
    path: `notes/${dedupeKey}`,
    body: {},
    dedupeKey,
    capturedAt: new Date(captured).toISOString(),
    ...changes,
  })
}

test('writes leave in the order in which they were made, each owner’s own', async () => {
  const bodies: unknown[] = []
  answer = (_, body) => {
    bodies.push(body)
    return new Response('', { status: 201 })
  }
  // Stored in reverse order on purpose: only `capturedAt` can bring them into the expected one.
  await enqueue('third', { capturedAt: '2031-01-01T00:00:00.002Z', method: 'DELETE' })
  await enqueue('second', { capturedAt: '2031-01-01T00:00:00.001Z', visibility: 'silent' })
  await enqueue('first', { method: 'PUT', body: { note: 'первая' } })
  // The identity is still anna's; the other scope alone keeps this write in the queue.
  await enqueue('foreign', { authorizationScopeId: 'scope of boris' })

  expect(await requestOutboxSync()).toBe(3)
  expect(requests).toEqual(['PUT notes/first', 'POST notes/second', 'DELETE notes/third'])
  expect(bodies).toEqual([{ note: 'первая' }, {}, ''])
  expect(await getAllOps()).toMatchObject([{ dedupeKey: 'foreign', status: 'pending' }])
})

const waitOf = ({ nextRetryAt }: OutboxOp): number => Math.round((nextRetryAt - Date.now()) / 1000)

// The last column is the number of requests in the pass. With 2, the pass went on to "b" after the
// answer to "a"; with 1, it stopped there, because the next write would meet the same obstacle.
test.each<[string, () => Response, Partial<OutboxOp>, number]>([
  [
    'a refusal',
    () => Response.json({ detail: 'Нет такой заметки' }, { status: 422 }),
    { status: 'failed', lastError: 'Нет такой заметки', attempts: 1 },
    2,
  ],
  [
    'values that are out of range',
    () => {
      const errors = [{ code: 'Validation.weight', description: 'Вес — до 1000 кг' }]
      return Response.json({ errors }, { status: 400 })
    },
    { status: 'failed', lastError: 'Вес — до 1000 кг' },
    2,
  ],
  [
    'a conflict',
    () => Response.json({ error_code: 'Notes.AlreadyExists' }, { status: 409 }),
    { status: 'failed' },
    2,
  ],
  ['an old token', () => new Response(null, { status: 401 }), { status: 'pending' }, 1],
  ['an outage', () => new Response(null, { status: 503 }), { status: 'pending' }, 1],
  ['a lost connection', () => Response.error(), { status: 'pending' }, 1],
])('%s', async (_, respond, left, requestCount) => {
  await enqueue('a')
  await enqueue('b')
  answer = (request) => {
    if (request !== 'POST notes/a') return undefined
    const response = respond()
    // `Response.error()` only serves as a mark in the table. A real `fetch` rejects when the
    // connection is lost, so the mark is turned into that rejection.
    if (response.type === 'error') throw new TypeError('Failed to fetch')
    return response
  }
  await requestOutboxSync()
  expect(requests).toHaveLength(requestCount)
  expect(session.refreshToken).not.toHaveBeenCalled()
  const [op] = (await getAllOps()).filter(({ dedupeKey }) => dedupeKey === 'a')
  // `attempts` is 1 for the pending rows too, as `rescheduleOp` leaves it; `markServerError` would
  // have left it at 0.
  expect(op).toMatchObject({ attempts: 1, ...left })
})

// The second column is the expected wait in seconds. A date in the past and an unreadable value
// both leave the usual first wait: 1000 ms * 2 ** 1, so 2 seconds, plus up to a fifth.
test.each([
  ['120', 120],
  [new Date(Date.now() + 20 * MINUTE).toUTCString(), 1200],
  [new Date(0).toUTCString(), 2],
  ['soon', 2],
])('"Retry-After: %s" is respected', async (retryAfter, seconds) => {
  await enqueue('a')
  answer = () => new Response(null, { status: 429, headers: { 'Retry-After': retryAfter } })
  await requestOutboxSync()
  const [op] = await getAllOps()
  // The lower bound allows for the time since the table was built and for the milliseconds that
  // `toUTCString` drops. The upper one allows for the random fifth and for rounding.
  expect(op && waitOf(op)).toBeGreaterThanOrEqual(seconds * 0.9)
  expect(op && waitOf(op)).toBeLessThanOrEqual(seconds * 1.2 + 1)
  expect(op).not.toHaveProperty('syncingStartedAt')

  await enqueue('b')
  answer = () => undefined
  expect(await requestOutboxSync()).toBe(1)
  expect(requests).toEqual(['POST notes/a', 'POST notes/b'])
})

test('a write that the service always fails at holds up no other, and can be given up', async () => {
  const sick = ['c', 'f', 'g']
  answer = (request) =>
    sick.includes(request.slice(-1)) ? new Response(null, { status: 500 }) : undefined
  for (const name of 'abcdefghi') await enqueue(name)
  const readSent = () => requests.map((request) => request.slice(-1)).join('')
  await requestOutboxSync()
  // The pass ends at "g", the third write answered with 500, so "h" and "i" are left for the next
  // one. There "c", "f" and "g" are still waiting and aren't sent.
  expect(readSent()).toBe('abcdefg')
  await requestOutboxSync()
  expect(readSent()).toBe('abcdefghi')

  // Only `Date` is faked: the store and the passes need real timers to go on.
  vi.useFakeTimers({ toFake: ['Date'] })
  // Reads `stored` and `owner`, which are declared below, so it must not be called before both
  // have their values.
  const status = () => readOutboxStatus(stored, owner)
  let stored = await getAllOps()
  const owner = { identityId: 'anna', authorizationScopeId: 'scope of anna' }
  expect(status()).toMatchObject({ refused: [], pendingCount: 3 })
  // Each jump is as long as the longest wait, so every pass may try all three again. That takes
  // them well past the eighth error, from which `markServerError` sets `lastError` and they count
  // as refused.
  for (let passes = 0; passes < 11; passes += 1) {
    vi.setSystemTime(Date.now() + 5 * MINUTE)
    await requestOutboxSync()
  }
  stored = await getAllOps()
  expect(status()).toMatchObject({ refused: sick.map((dedupeKey) => ({ dedupeKey })) })

  // Also sets `nextRetryAt` to 0, so the next pass sends them without another jump of the clock.
  await retryFailedOps(owner.authorizationScopeId)
  answer = () => undefined
  expect(await requestOutboxSync()).toBe(3)
})

test.each([
  ['without an answer', () => Promise.reject(new TypeError('Failed to fetch')), 30],
  ['of the service', () => new Response(null, { status: 500 }), 300],
])('even after many failures %s no wait is long', async (_, fail, seconds) => {
  vi.useFakeTimers({ toFake: ['Date'] })
  await enqueue('a')
  answer = fail
  for (let tries = 0; tries < 12; tries += 1) {
    vi.setSystemTime(Date.now() + 5 * MINUTE)
    await requestOutboxSync()
    // A failure may have marked the server as degraded, and then the next pass would send nothing.
    markServerHealthy()
  }
  const [op] = await getAllOps()
  expect(requests).toHaveLength(12)
  // Exact despite the random part: after 12 failures the doubled wait is far above the limit,
  // which cuts off the random part as well.
  expect(op && waitOf(op)).toBe(seconds)

  // `nextRetryAt` is now more than an hour away, but the time is before `failedAt`, which
  // `hasWaited` takes as the end of the wait.
  vi.setSystemTime(Date.now() - 60 * MINUTE)
  answer = () => undefined
  expect(await requestOutboxSync(), 'the clock was put right').toBe(1)
})

test('what is typed while the write is on its way is sent too', async () => {
  await enqueue('a', { body: { note: 'старое' } })
  const bodies: unknown[] = []
  answer = async (_, body) => {
    bodies.push(body)
    // Replaces the write that is being sent, as the key is the same. Without the check for the
    // first body, each request would add another write and the pass would never end.
    if (bodies.length === 1) await enqueue('a', { body: { note: 'новое' } })
    return new Response(null, { status: 204 })
  }
  expect(await requestOutboxSync()).toBe(2)
  expect(bodies).toEqual([{ note: 'старое' }, { note: 'новое' }])
  expect(await getAllOps()).toEqual([])
})

test('somebody else signs in while a write is on its way', async () => {
  await enqueue('a')
  await enqueue('b')
  await enqueue('c', { identityId: 'boris', authorizationScopeId: 'scope of boris' })
  const others = new Promise<void>((resolve) => {
    answer = (request) => {
      if (request === 'POST notes/c') resolve()
      else {
        // The session changes before `endIdentity`, so whatever that sets off already finds boris
        // signed in.
        Object.assign(session, signIn('boris'))
        endIdentity()
      }
      return undefined
    }
  })
  await requestOutboxSync()
  await others
  await vi.waitFor(async () => {
    const ops = (await getAllOps()).sort((a, b) => a.dedupeKey.localeCompare(b.dedupeKey))
    // "a" was released without a counted attempt, although its request got an answer. Revision 1
    // shows that "b" was never marked as syncing. The list has two entries, so "c" must have left
    // the queue.
    expect(ops).toMatchObject([
      { dedupeKey: 'a', status: 'pending', attempts: 0, nextRetryAt: 0 },
      { dedupeKey: 'b', status: 'pending', revision: 1 },
    ])
  })
  expect(requests).toEqual(['POST notes/a', 'POST notes/c'])
})

test('the queue starts moving as soon as the server is back', async () => {
  markServerDegraded()
  await enqueue('a')
  expect(await requestOutboxSync()).toBe(0)
  expect(requests).toEqual([])
  // No pass is requested after this: the change of state has to start one.
  markServerHealthy()
  await vi.waitFor(() => expect(requests).toEqual(['POST notes/a']))
})

test('one tab sends at a time', async () => {
  // Holds the lock as a sending tab would. The pass must give up with 0 instead of waiting, or
  // this callback would never end.
  await navigator.locks.request('palvano-outbox-drain', async () => {
    await enqueue('a')
    expect(await requestOutboxSync()).toBe(0)
    expect(requests).toEqual([])
  })
})

test('a write that a closed page was sending is sent again at once', async () => {
  const { opId, revision } = await enqueue('a')
  // Leaves the write as a page closed in the middle of a request would. Its start is recent, so it
  // is released at once only because no other tab can be sending; otherwise `STALE_AFTER` would
  // apply.
  await markOpSyncing(opId, revision)
  expect(await requestOutboxSync()).toBe(1)
  expect(requests).toEqual(['POST notes/a'])
})

test('what has arrived is read again while a later write is still on its way', async () => {
  const queryKey = ['days', 'today']
  queryClient.setQueryData(queryKey, [])
  await enqueue('a', { path: 'diary' })
  await enqueue('b')
  let release = (): void => undefined
  answer = (request) => {
    if (request !== 'POST notes/b') return undefined
    return new Promise((resolve) => {
      release = () => resolve(new Response(null, { status: 204 }))
    })
  }
  const pass = requestOutboxSync()
  // "b" gets no answer before `release`, so the pass can't have ended when the query is marked as
  // stale.
  await expect.poll(() => queryClient.getQueryState(queryKey)?.isInvalidated).toBe(true)
  release()
  expect(await pass).toBe(2)
})

test('what another tab has sent is read again too', async () => {
  const queryKey = ['days', 'today']
  // Setting data also clears the mark that an earlier test left on this query.
  queryClient.setQueryData(queryKey, [])
  // Has a query client of its own, so the news can reach `queryClient` only by way of the other
  // tabs' channel. The write itself is never sent here.
  const otherTab = new CacheRefresh(new QueryClient())
  otherTab.invalidateAfterSync(await enqueue('a', { path: 'diary' }))
  await expect.poll(() => queryClient.getQueryState(queryKey)?.isInvalidated).toBe(true)
})
