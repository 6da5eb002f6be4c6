/*
 * Runs workoutWrites inside a fake outbox and checks what reaches the service and what stays
 * queued. Each test enqueues a write, lets requestOutboxSync send it against scripted answers,
 * then compares requests, bodies and the remaining queue. Most of the cases concern refusals: a
 * conflict may drop the write, turn it into a change of the stored result, or leave it as failed
 * for its author. The last tests cover which cached queries a write makes stale and the retry of a
 * result dated in the future.
 */
import type { QueryKey } from '@tanstack/vue-query'
import { afterEach, expect, test, vi } from 'vitest'

import { requestOutboxSync, type OutboxOp } from '@/core/outbox'
import { emptySet } from '@/domain/workout'
import { startFakeOutbox } from '@/testing/fakeOutbox'

import { workoutWrites } from './offlineWrites'

/**
 * All three ids must be strings, or complete() leaves the body without date, time and operation
 * id.
 */
const ids = { programId: 'program', trainingDayId: 'day', exerciseEntryId: 'squat' }
const recordedDate = '2030-05-01'

/**
 * An answer of undefined stands for success: a write answered so leaves the queue.
 */
const open = (answer: (request: string, body: unknown) => Response | undefined) =>
  startFakeOutbox([workoutWrites], answer)

afterEach(() => vi.useRealTimers())

const conflict = (problem: object): Response => Response.json(problem, { status: 409 })

test('a result tells when it was recorded', async () => {
  const bodies: unknown[] = []
  const { enqueue } = await open((_, body) => void bodies.push(body))
  const { opId, capturedAt } = await enqueue('my/workout-results', { body: ids })
  await requestOutboxSync()
  // The queued body held only the ids; the other three fields are derived from capturedAt and opId
  // at sending. Values already in a body win over the derived ones, because complete() spreads the
  // body last.
  expect(bodies).toEqual([
    { ...ids, recordedDate, clientCapturedAtUtc: capturedAt, clientOperationId: opId },
  ])
})

const set = { ...emptySet(1), reps: 8 }
/**
 * A set as the service returns it: isMaxRepsPr must not be sent back, and the fields missing here
 * are filled in as in emptySet(1).
 */
const stored = [{ setNumber: 1, reps: 8, isMaxRepsPr: true }]

// A skip loses the attachment and substitution fields. A correction loses the three ids and gains
// resultId, which equals the last part of its path. In the last row the queued body has no sets,
// and an empty list is sent.
test.each([
  ['skip', 'POST', { ...ids, attachmentKeys: [], allowedSubstitutionId: null }, ids],
  [
    'stored',
    'PUT',
    { ...ids, sets: stored, note: '' },
    { resultId: 'stored', sets: [set], note: '' },
  ],
  ['stored', 'PUT', { ...ids, note: 'Болит' }, { resultId: 'stored', sets: [], note: 'Болит' }],
] as const)('%s by %s gets its own fields only: %j', async (address, method, body, sent) => {
  const bodies: unknown[] = []
  const { enqueue } = await open((_, body) => void bodies.push(body))
  const path = `my/workout-results/${address}`
  const { opId, capturedAt } = await enqueue(path, { method, body })
  await requestOutboxSync()
  const marks = { recordedDate, clientCapturedAtUtc: capturedAt, clientOperationId: opId }
  expect(bodies).toEqual([{ ...sent, ...marks }])
})

// The last column is the queue after one sync. An empty list means that the conflict settled the
// write: newer content stands, or the exercise to be skipped is recorded already. The code of a
// conflict is found under error_code, code, errorCode or errors[].Code, and it counts only for
// workout paths, so the same AlreadyExists leaves a client draft failed.
test.each<[string, string, () => Response, Partial<OutboxOp>[]]>([
  [
    'a conflict that says nothing',
    'my/workout-results',
    () => new Response('<html>', { status: 409 }),
    [{ status: 'failed', attempts: 1 }],
  ],
  [
    'a conflict that does not concern it',
    'client-drafts/a',
    () => conflict({ error_code: 'WorkoutResults.AlreadyExists' }),
    [{ status: 'failed', attempts: 1 }],
  ],
  [
    'a result changed since',
    'my/workout-results',
    () => conflict({ errors: [{ Code: 'WorkoutResults.StaleOfflineWrite' }] }),
    [],
  ],
  [
    'a skip of what is recorded',
    'my/workout-results/skip',
    () => conflict({ code: 'WorkoutResults.AlreadyExists' }),
    [],
  ],
])('%s', async (_, path, respond, left) => {
  const { enqueue, readQueue, requests } = await open(respond)
  await enqueue(path, { body: ids })
  await requestOutboxSync()
  // None of these conflicts leads to a second request, such as a search for the stored result.
  expect(requests).toEqual([`POST ${path}`])
  expect(await readQueue()).toMatchObject(left)
})

const substitution = {
  allowedSubstitutionId: 'goblet',
  substitutionReason: 'Занята стойка',
  performedExercise: { exerciseId: 'goblet-squat' },
}
/**
 * Explicit nulls, because leaving the fields out of a correction would not tell the service to
 * clear a replacement.
 */
const asPrescribed = {
  allowedSubstitutionId: null,
  substitutionReason: null,
  performedExercise: null,
}
const video = { storageKey: 'video/a.mp4', contentType: 'video/mp4', fileSize: 9, setNumber: null }

// The columns are what the client did, what the stored result says, and which substitution fields
// the correction must carry. A replacement the client chose ad hoc is left alone, so nothing is
// sent about it; a prescribed exercise sends nulls only where the stored result names another one.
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
  // Only the third result matches both exercise and date. The first two match on one of them each,
  // so a search by a single field would change the wrong result.
  const results = [
    { id: 'other day', exerciseEntryId: 'squat', recordedDate: '2030-04-30' },
    { id: 'other exercise', exerciseEntryId: 'bench', recordedDate },
    { id: 'stored', exerciseEntryId: 'squat', recordedDate, ...stored },
  ]
  const sets = [{ setNumber: 1, reps: 8 }]
  // The first attachment lacks type and size and is left out, so only the video is posted.
  const attachmentKeys = [{ storageKey: 'broken' }, video]
  const body = { ...ids, ...done, recordedDate, status: 1, sets, attachmentKeys }
  const changes: unknown[] = []
  const { enqueue, readQueue, requests } = await open((request, change) => {
    if (request.startsWith('GET')) return Response.json(results)
    if (request !== 'POST my/workout-results') return void changes.push(change)
    return conflict({ errors: [{ Code: 'WorkoutResults.AlreadyExists' }] })
  })
  const { capturedAt } = await enqueue('my/workout-results', { body })
  // One queued write is counted, though it took four requests.
  expect(await requestOutboxSync()).toBe(1)
  expect(requests).toEqual([
    'POST my/workout-results',
    'GET my/workout-results/day-results?programId=program&trainingDayId=day',
    'PUT my/workout-results/stored',
    'POST my/workout-results/stored/attachments',
  ])
  // The correction carries neither ids, date nor attachments: the path names the result, and the
  // video follows in a request of its own.
  expect(changes).toEqual([{ status: 1, sets, clientCapturedAtUtc: capturedAt, ...sent }, video])
  expect(await readQueue()).toEqual([])
})

test('what was entered stays when the service has no such result after all', async () => {
  const body = { ...ids, recordedDate, status: 1, sets: [{ setNumber: 1, reps: 8 }] }
  const detail = 'Упражнение уже записано на эту дату'
  // The service reports a duplicate, yet its list holds only 'bench' for that day. With nothing to
  // correct, the write stays as failed with its body and the service's explanation.
  const { enqueue, readQueue } = await open((request) =>
    request.startsWith('GET')
      ? Response.json([{ id: 'other', exerciseEntryId: 'bench', recordedDate }])
      : conflict({ detail, errorCode: 'WorkoutResults.AlreadyExists' }),
  )
  await enqueue('my/workout-results', { body })
  await requestOutboxSync()
  expect(await readQueue()).toMatchObject([{ status: 'failed', lastError: detail, body }])
})

// A new record gives way to the newer content and leaves the queue, but a correction stays, marked
// obsolete, until its author decides. The video is posted in both cases. The record's path has no
// result id, so that has to come from the day's results.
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
    const attached: unknown[] = []
    const detail = 'Результат уже изменён'
    const { enqueue, readQueue } = await open((request, sent) => {
      if (request === `POST ${stored}/attachments`) return void attached.push(sent)
      if (request.startsWith('GET')) {
        // These sets differ from the empty ones in the queued body, so the correction can't pass
        // as one that was already applied.
        const sets = [{ setNumber: 1, reps: 8 }]
        return Response.json([{ id: 'stored', exerciseEntryId: 'squat', recordedDate, sets }])
      }
      return conflict({ detail, code: 'WorkoutResults.StaleOfflineWrite' })
    })
    const body = { ...ids, recordedDate, sets: [], attachmentKeys: [video] }
    await enqueue(path, { method, body })
    await requestOutboxSync()
    expect(attached).toEqual([video])
    expect(await readQueue()).toMatchObject(left)
  },
)

/**
 * The null weight and the space after the note are deliberate: the first row below lacks both and
 * must still count as the same content.
 */
const corrected = { sets: [{ setNumber: 1, reps: 8, weight: null }], note: 'Легко ' }

test.each([
  ['that was already done', { ...corrected, note: 'Легко', sets: [{ setNumber: 1, reps: 8 }] }, []],
  ['with other sets', { ...corrected, sets: [{ setNumber: 1, reps: 9 }] }, [{ isObsolete: true }]],
  ['with another note', { ...corrected, note: null }, [{ isObsolete: true }]],
  ['with another exercise', { ...corrected, ...substitution }, [{ isObsolete: true }]],
])(
  'a correction counts as outdated unless it is the newer content: one %s',
  async (_, now, left) => {
    const { enqueue, readQueue } = await open((request) =>
      request.startsWith('GET')
        ? Response.json([{ id: 'other' }, { id: 'stored', ...now }])
        : conflict({ code: 'WorkoutResults.StaleOfflineWrite' }),
    )
    const body = { ...ids, recordedDate, ...corrected, performedExercise: null }
    await enqueue('my/workout-results/stored', { method: 'PUT', body })
    await requestOutboxSync()
    expect(await readQueue()).toMatchObject(left)
  },
)

test('a trainer’s repair reads the program, and a lost answer repeats the whole', async () => {
  const { enqueue, readQueue, requests } = await open((request) => {
    if (request.startsWith('GET')) {
      return Response.json([{ id: 'stored', exerciseEntryId: 'squat', recordedDate }])
    }
    if (request.startsWith('POST')) return conflict({ errorCode: 'WorkoutResults.AlreadyExists' })
    // This is how fetch rejects when the network fails. The write stays pending rather than
    // failed, so the next sync starts again from the POST.
    throw new TypeError('Failed to fetch')
  })
  await enqueue('workout-results/by-trainer', { body: { ...ids, status: 1 } })
  await requestOutboxSync()
  expect(requests).toEqual([
    'POST workout-results/by-trainer',
    'GET programs/program/days/day/results',
    'PUT workout-results/stored',
  ])
  expect(await readQueue()).toMatchObject([{ status: 'pending', attempts: 1 }])
})

// The second column must be refreshed and the third left alone. 'workout-launch' is in the third
// for a trainer's record, since useLaunchedResults patches the one day into it. A path that writes
// no workout result refreshes nothing.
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
    [
      ['dashboard', 'today'],
      ['workouts', 'client-summary', 'c'],
    ],
    [['clients', 'list'], ['workout-launch']],
  ],
  ['in-app-announcements/a/opened', [], [['my', 'dashboard', 'today']]],
])('%s refreshes what shows it', async (path, stale, fresh) => {
  const { findStale } = await open(() => undefined)
  expect(await findStale([...stale, ...fresh], path, ids)).toEqual(stale)
})

test('a result from a clock that is fast is refused until its day has come, and then goes by itself', async () => {
  // Only Date is faked; timers and promises keep running, so the sync can still finish.
  vi.useFakeTimers({ toFake: ['Date'] })
  let hasBegun = false
  const refusal = { detail: 'Будущий день', error_code: 'WorkoutResults.FutureDate' }
  const { enqueue, readQueue, requests } = await open(() =>
    hasBegun ? undefined : Response.json(refusal, { status: 400 }),
  )
  await enqueue('my/workout-results', { body: ids })
  await enqueue('my/workout-results/skip', { body: { ...ids, exerciseEntryId: 'row' } })
  await requestOutboxSync()
  const [first] = await readQueue()
  expect(first).toMatchObject({ status: 'failed', lastError: expect.stringContaining('часы') })
  // Nothing has changed since the refusal, so this sync must not send the two writes again.
  await requestOutboxSync()
  expect(requests, 'not at once').toHaveLength(2)

  hasBegun = true
  // Moving the clock five minutes on is enough for another try. The answer depends on hasBegun,
  // not on the clock.
  vi.setSystemTime(Date.now() + 5 * 60_000)
  await requestOutboxSync()
  expect(await readQueue()).toEqual([])
})
