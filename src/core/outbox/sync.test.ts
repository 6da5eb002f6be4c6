import { QueryClient, type QueryKey } from '@tanstack/vue-query'
import { deleteDB } from 'idb'
import { beforeEach, expect, test, vi } from 'vitest'
import { reactive } from 'vue'

import { markServerDegraded, markServerHealthy } from '../connectivity'
import { createApiClient, type IdentitySource } from '../http'
import { endIdentity } from '../identityChange'
import { CacheRefresh } from './cacheRefresh'
import { listDueOps, type DrainResult } from './drain'
import { startOutboxSync, type OutboxSession } from './start'
import { enqueueOutboxOp, getAllOps, type OutboxWrite } from './store'
import { createOutboxSync, requestOutboxSync } from './sync'
import { markOpSyncing } from './transitions'
import type { OutboxOp } from './types'

const MINUTE = 60_000
const ids = { programId: 'program', trainingDayId: 'day', exerciseEntryId: 'squat' }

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
const session = reactive({ ...anna })
const queryClient = new QueryClient()
/** Answers a request; nothing means that it was done. */
let answer: (request: string, body: unknown) => Response | Promise<Response> | undefined
let requests: string[]

const client = createApiClient({
  getAuth: () => session,
  prefixUrl: `${location.origin}/api/v1.0`,
  async fetch(request) {
    const [, path] = request.url.split('/api/v1.0/')
    const text = await request.text()
    requests.push(`${request.method} ${path}`)
    const body: unknown = text && JSON.parse(text)
    return (await answer(`${request.method} ${path}`, body)) ?? new Response(null, { status: 204 })
  },
})

test('nothing is sent before the application has started', async () => {
  await expect(requestOutboxSync()).resolves.toBe(0)
  startOutboxSync(session, queryClient, client)
})

beforeEach(async () => {
  await requestOutboxSync()
  await deleteDB('palvano-outbox')
  Object.assign(session, anna)
  vi.stubGlobal('fetch', () => Promise.reject(new TypeError('Failed to fetch')))
  markServerHealthy()
  answer = () => undefined
  requests = []
})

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
  await enqueue('third', { capturedAt: '2031-01-01T00:00:00.002Z', method: 'DELETE' })
  await enqueue('second', { capturedAt: '2031-01-01T00:00:00.001Z', visibility: 'silent' })
  const first = await enqueue('first', { path: 'my/workout-results', method: 'PUT', body: ids })
  await enqueue('foreign', { authorizationScopeId: 'scope of boris' })

  expect(await requestOutboxSync()).toBe(3)
  expect(requests).toEqual(['PUT my/workout-results', 'POST notes/second', 'DELETE notes/third'])
  expect(bodies).toEqual([
    {
      ...ids,
      recordedDate: '2030-05-01',
      clientCapturedAtUtc: first.capturedAt,
      clientOperationId: first.opId,
    },
    {},
    '',
  ])
  expect(await getAllOps()).toMatchObject([{ dedupeKey: 'foreign', status: 'pending' }])
})

const conflict = (problem: object): Response => Response.json(problem, { status: 409 })
const waitOf = ({ nextRetryAt }: OutboxOp): number => Math.round((nextRetryAt - Date.now()) / 1000)

test.each<[string, string, () => Response, Partial<OutboxOp> | null, number]>([
  [
    'a refusal',
    'notes/a',
    () => Response.json({ detail: 'Нет такой заметки' }, { status: 422 }),
    { status: 'failed', lastError: 'Нет такой заметки', attempts: 1 },
    2,
  ],
  [
    'a conflict that says nothing',
    'my/workout-results',
    () => new Response('<html>', { status: 409 }),
    { status: 'failed' },
    2,
  ],
  [
    'a conflict that does not concern it',
    'client-drafts/a',
    () => conflict({ error_code: 'WorkoutResults.AlreadyExists' }),
    { status: 'failed' },
    2,
  ],
  [
    'a result changed since',
    'my/workout-results',
    () => conflict({ errors: [{ Code: 'WorkoutResults.StaleOfflineWrite' }] }),
    null,
    2,
  ],
  [
    'a skip of what is recorded',
    'my/workout-results/skip',
    () => conflict({ code: 'WorkoutResults.AlreadyExists' }),
    null,
    2,
  ],
  ['an old token', 'notes/a', () => new Response(null, { status: 401 }), { status: 'pending' }, 1],
  ['a failure', 'notes/a', () => new Response(null, { status: 500 }), { status: 'pending' }, 1],
  ['a lost connection', 'notes/a', () => Response.error(), { status: 'pending' }, 1],
])('%s', async (_, path, respond, left, requestCount) => {
  await enqueue('a', { path, body: ids })
  await enqueue('b')
  answer = (request) => {
    if (request !== `POST ${path}`) return undefined
    const response = respond()
    if (response.type === 'error') throw new TypeError('Failed to fetch')
    return response
  }
  await requestOutboxSync()
  expect(requests).toHaveLength(requestCount)
  expect(session.refreshToken).not.toHaveBeenCalled()
  const [op] = (await getAllOps()).filter(({ dedupeKey }) => dedupeKey === 'a')
  if (left) expect(op).toMatchObject({ attempts: 1, ...left })
  else expect(op).toBeUndefined()
})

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
  expect(op && waitOf(op)).toBeGreaterThanOrEqual(seconds * 0.9)
  expect(op && waitOf(op)).toBeLessThanOrEqual(seconds * 1.2 + 1)
  expect(op).not.toHaveProperty('syncingStartedAt')

  await enqueue('b')
  answer = () => undefined
  expect(await requestOutboxSync()).toBe(1)
  expect(requests).toEqual(['POST notes/a', 'POST notes/b'])
})

const substitution = {
  allowedSubstitutionId: 'goblet',
  substitutionReason: 'Занята стойка',
  performedExercise: { exerciseId: 'goblet-squat' },
}
const asPrescribed = {
  allowedSubstitutionId: null,
  substitutionReason: null,
  performedExercise: null,
}
const video = { storageKey: 'video/a.mp4', contentType: 'video/mp4', fileSize: 9, setNumber: null }

test.each([
  ['with another exercise', substitution, { performedExercise: null }, substitution],
  [
    'over the client’s own choice',
    substitution,
    { performedExercise: {}, substitutionOrigin: 'ClientAdHoc' },
    {},
  ],
  ['as prescribed', {}, { performedExercise: null }, {}],
  ['as prescribed, over another exercise', {}, { performedExercise: {} }, asPrescribed],
])('a result that is there already takes over the write: %s', async (_, done, stored, sent) => {
  const recordedDate = '2030-05-01'
  const results = [
    { id: 'other day', exerciseEntryId: 'squat', recordedDate: '2030-04-30' },
    { id: 'other exercise', exerciseEntryId: 'bench', recordedDate },
    { id: 'stored', exerciseEntryId: 'squat', recordedDate, ...stored },
  ]
  const sets = [{ setNumber: 1, reps: 8 }]
  const attachmentKeys = [{ storageKey: 'broken' }, video]
  const body = { ...ids, ...done, recordedDate, status: 1, sets, attachmentKeys }
  const { capturedAt } = await enqueue('squat', { path: 'my/workout-results', body })
  const changes: unknown[] = []
  answer = (request, change) => {
    if (request.startsWith('GET')) return Response.json(results)
    if (request !== 'POST my/workout-results') return void changes.push(change)
    return conflict({ errors: [{ Code: 'WorkoutResults.AlreadyExists' }] })
  }
  expect(await requestOutboxSync()).toBe(1)
  expect(requests).toEqual([
    'POST my/workout-results',
    'GET my/workout-results/day-results?programId=program&trainingDayId=day',
    'PUT my/workout-results/stored',
    'POST my/workout-results/stored/attachments',
  ])
  expect(changes).toEqual([{ status: 1, sets, clientCapturedAtUtc: capturedAt, ...sent }, video])
  expect(await getAllOps()).toEqual([])
})

test('what was entered stays when the server has no such result after all', async () => {
  const body = { ...ids, recordedDate: '2030-05-01', status: 1, sets: [{ setNumber: 1, reps: 8 }] }
  await enqueue('squat', { path: 'my/workout-results', body })
  const detail = 'Упражнение уже записано на эту дату'
  answer = (request) =>
    request.startsWith('GET')
      ? Response.json([{ id: 'other', exerciseEntryId: 'bench', recordedDate: '2030-05-01' }])
      : conflict({ detail, errorCode: 'WorkoutResults.AlreadyExists' })
  await requestOutboxSync()
  expect(await getAllOps()).toMatchObject([{ status: 'failed', lastError: detail, body }])
})

test.each([
  ['a record', 'POST', 'my/workout-results', 'my/workout-results/stored', []],
  [
    'a correction, which waits for its author',
    'PUT',
    'workout-results/stored',
    'workout-results/stored',
    [{ status: 'failed', lastError: 'Результат уже изменён', isObsolete: true }],
  ],
] as const)(
  'the video of %s arrives though newer content stands',
  async (_, method, path, stored, left) => {
    const recordedDate = '2030-05-01'
    const body = { ...ids, recordedDate, sets: [], attachmentKeys: [video] }
    await enqueue('squat', { method, path, body })
    const attached: unknown[] = []
    const detail = 'Результат уже изменён'
    answer = (request, sent) => {
      if (request === `POST ${stored}/attachments`) return void attached.push(sent)
      if (request.startsWith('GET')) {
        return Response.json([{ id: 'stored', exerciseEntryId: 'squat', recordedDate }])
      }
      return conflict({ detail, code: 'WorkoutResults.StaleOfflineWrite' })
    }
    await requestOutboxSync()
    expect(attached).toEqual([video])
    expect(await getAllOps()).toMatchObject(left)
  },
)

test('a trainer’s repair reads the program, and a lost answer repeats the whole', async () => {
  await enqueue('squat', { path: 'workout-results/by-trainer', body: { ...ids, status: 1 } })
  const results = [{ id: 'stored', exerciseEntryId: 'squat', recordedDate: '2030-05-01' }]
  answer = (request) => {
    if (request.startsWith('GET')) return Response.json(results)
    if (request.startsWith('POST')) return conflict({ errorCode: 'WorkoutResults.AlreadyExists' })
    throw new TypeError('Failed to fetch')
  }
  await requestOutboxSync()
  expect(requests).toEqual([
    'POST workout-results/by-trainer',
    'GET programs/program/days/day/results',
    'PUT workout-results/stored',
  ])
  expect(await getAllOps()).toMatchObject([{ status: 'pending', attempts: 1 }])
})

test('what is typed while the write is on its way is sent too', async () => {
  await enqueue('a', { body: { note: 'старое' } })
  const bodies: unknown[] = []
  answer = async (_, body) => {
    bodies.push(body)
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
  markServerHealthy()
  await vi.waitFor(() => expect(requests).toEqual(['POST notes/a']))
})

test('one tab sends at a time', async () => {
  await navigator.locks.request('palvano-outbox-drain', async () => {
    await enqueue('a')
    expect(await requestOutboxSync()).toBe(0)
    expect(requests).toEqual([])
  })
})

test('a write that a closed page was sending is sent again at once', async () => {
  const { opId, revision } = await enqueue('a')
  await markOpSyncing(opId, revision)
  expect(await requestOutboxSync()).toBe(1)
  expect(requests).toEqual(['POST notes/a'])
})

test.each([
  ['is honoured by another pass', false, 2],
  ['does not press a server that asked for patience', true, 1],
])('a request at the end of a pass %s', async (_, isBackingOff, passes) => {
  let endPass: (result: DrainResult) => void = () => undefined
  const drain = vi.fn<() => Promise<DrainResult>>(
    () =>
      new Promise((resolve) => {
        endPass = resolve
      }),
  )
  const sync = createOutboxSync({ drain, onReconnect: () => undefined, intervalMs: 0 })
  const first = sync.requestSync()
  const second = sync.requestSync()
  expect(drain).toHaveBeenCalledTimes(1)
  endPass({ count: 1, isBackingOff })
  await vi.waitFor(() => expect(drain).toHaveBeenCalledTimes(passes))
  endPass({ count: 1, isBackingOff: false })
  expect(await Promise.all([first, second])).toEqual([passes, passes])
})

test.each<[string, Partial<OutboxOp>, string[]]>([
  ['waits for its next try', { nextRetryAt: 2000 }, []],
  ['is being sent', { status: 'syncing' }, []],
  ['was refused', { status: 'failed' }, ['younger']],
  ['is of another draft', { nextRetryAt: 2000, body: { id: 'another' } }, ['younger']],
  ['can go itself', {}, ['older', 'younger']],
])('a draft’s younger write when the older one %s', async (_, state, expected) => {
  const base = await enqueue('a')
  const queue: OutboxOp[] = [
    { ...base, opId: 'younger', path: 'client-drafts/draft/intro/complete', capturedAt: '2' },
    {
      ...base,
      opId: 'older',
      path: 'client-drafts',
      body: { id: 'draft' },
      capturedAt: '1',
      ...state,
    },
  ]
  expect(listDueOps(queue, base, 1000).map(({ opId }) => opId)).toEqual(expected)
})

test.each<[string, QueryKey[], QueryKey[]]>([
  [
    'my/workout-results/skip',
    [
      ['my', 'workouts', 'program', 'day'],
      ['my', 'dashboard', 'today'],
      ['my', 'strength', 'squat'],
      ['effective-previous-result', 'program', 'x'],
    ],
    [
      ['my', 'workouts', 'another', 'day'],
      ['my', 'profile'],
    ],
  ],
  [
    'my-training/workout-results',
    [['self-training', 'program', 'program']],
    [['my', 'dashboard', 'today']],
  ],
  [
    'workout-results/by-trainer',
    [['dashboard', 'today'], ['workouts', 'client-summary', 'c'], ['workout-launch']],
    [['clients', 'list']],
  ],
  ['client-drafts/draft/intro/complete', [['client-drafts', 'list'], ['clients']], [['dashboard']]],
  ['in-app-announcements/a/opened', [], [['my', 'dashboard', 'today']]],
])('%s refreshes what shows it', async (path, stale, fresh) => {
  queryClient.clear()
  for (const queryKey of [...stale, ...fresh]) queryClient.setQueryData(queryKey, 'data')
  await enqueue('a', { path, body: ids })
  await requestOutboxSync()
  const isStale = (queryKey: QueryKey) => queryClient.getQueryState(queryKey)?.isInvalidated
  expect(stale.filter((queryKey) => !isStale(queryKey))).toEqual([])
  expect(fresh.filter(isStale)).toEqual([])
})

test('what has arrived is read again while a later write is still on its way', async () => {
  const queryKey = ['my', 'workouts', 'program', 'day']
  queryClient.setQueryData(queryKey, [])
  await enqueue('a', { path: 'my/workout-results', body: ids })
  await enqueue('b')
  let release = (): void => undefined
  answer = (request) => {
    if (request !== 'POST notes/b') return undefined
    return new Promise((resolve) => {
      release = () => resolve(new Response(null, { status: 204 }))
    })
  }
  const pass = requestOutboxSync()
  await expect.poll(() => queryClient.getQueryState(queryKey)?.isInvalidated).toBe(true)
  release()
  expect(await pass).toBe(2)
})

test('what another tab has sent is read again too', async () => {
  const queryKey = ['my', 'workouts', 'program', 'day']
  queryClient.setQueryData(queryKey, [])
  const otherTab = new CacheRefresh(new QueryClient())
  otherTab.invalidateAfterSync(await enqueue('a', { path: 'my/workout-results', body: ids }))
  await expect.poll(() => queryClient.getQueryState(queryKey)?.isInvalidated).toBe(true)
})
