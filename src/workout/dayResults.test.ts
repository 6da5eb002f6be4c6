/*
 * Checks how a training day's results combine the service's answers with writes of this device, so
 * that neither a late answer nor a corrected clock distorts them. The tests sign in a trainer with
 * a handler that answers for the service, put in a write as delivered or queued, open a screen and
 * compare its data. The outbox database is deleted before each test, so no stored write carries
 * over.
 */
import { deleteDB } from 'idb'
import { beforeEach, expect, test, vi } from 'vitest'

import { formatLocalDate } from '@/core/dates'
import { enqueueOutboxOp } from '@/core/outbox'
import { openScreen } from '@/testing/fakeService'
import { signInAsTrainer } from '@/testing/fakeSession'

import { useDayResults } from './dayResults'
import { useLaunchedClients } from './launch/useLaunchedClients'
import { useResultWrites } from './results/resultWrites'
import { trainerScope } from './scope'

const LAUNCH = 'workout-launch'
const LIST = 'programs/program/days/day/results'
const squat = { exerciseEntryId: 'squat', recordedDate: formatLocalDate(new Date()) }
const write = {
  opId: 'write',
  method: 'POST' as const,
  path: 'workout-results/by-trainer',
  body: { programId: 'program', trainingDayId: 'day', ...squat, status: 1, sets: [] },
  capturedAt: new Date().toISOString(),
  status: 'syncing' as const,
  lastError: null,
}
const stored = { ...squat, id: 'stored', status: 'Completed', sets: [] }

/**
 * The launch answer says 0 completed exercises even when it holds a result, so the expected 1 has
 * to be counted on this side.
 */
function describe(path: string, results: object[]): Response {
  if (path === LIST) return Response.json(results)
  const trainingDays = [{ id: 'day', exercises: [{ id: 'squat' }], completedExerciseCount: 0 }]
  const card = { program: { id: 'program', trainingDays } }
  return Response.json({ clients: [{ ...card, resultsByDay: [{ dayId: 'day', results }] }] })
}

beforeEach(() => deleteDB('palvano-outbox'))

test.each([[[LAUNCH, LIST]], [[LIST, LAUNCH]]])(
  'answers that were asked for before a result arrived take nothing back: %j',
  async (order) => {
    const questions: [path: string, answer: (response: Response) => void][] = []
    await signInAsTrainer((path) =>
      path === LAUNCH || path === LIST
        ? new Promise((resolve) => questions.push([path, resolve]))
        : undefined,
    )
    const { result, queryClient } = await openScreen(() => ({
      launch: useLaunchedClients().query.data,
      results: useDayResults(trainerScope, 'program', 'day').data,
    }))
    const show = () => [
      result.launch.value?.[0]?.program.trainingDays[0]?.completedExerciseCount,
      result.results.value?.map(({ id, queued }) => [id, queued?.state]),
    ]
    const answer = async (path: string, results: object[]) => {
      await vi.waitFor(() => expect(questions.some(([asked]) => asked === path)).toBe(true))
      const index = questions.findIndex(([asked]) => asked === path)
      questions.splice(index, 1)[0]?.[1](describe(path, results))
      // Fetches still running equal the questions still open only once this answer has been taken
      // in.
      await vi.waitFor(() =>
        expect(queryClient.isFetching({ queryKey: [] })).toBe(questions.length),
      )
    }
    // Only a delivery strictly later than the answer's time is news, and times are in
    // milliseconds, so the clock must move on first.
    await new Promise((resolve) => setTimeout(resolve, 5))
    await useResultWrites().keepDelivered({ op: write, serverId: 'stored' }, true)

    for (const path of order) await answer(path, [])
    expect(show()).toEqual([1, [['stored', 'delivered']]])

    // Not awaited: the promise settles only after the refetches, and these wait for the answers
    // given in the loop below.
    void queryClient.invalidateQueries()
    for (const path of order) await answer(path, [stored])
    expect(show()).toEqual([1, [['stored', undefined]]])
  },
)

test('what arrived while the clock was hours ahead isn’t news once the clock is right', async () => {
  const asked: string[] = []
  await signInAsTrainer((path) => {
    if (path !== LIST) return undefined
    asked.push(path)
    return Response.json([stored])
  })
  const now = Date.now()
  // Only `Date` is faked, so timers and polling still run. The delivery is stamped three hours
  // ahead; back on the real clock it lies in the future, and `listNews` drops it. Otherwise the
  // list would keep being read again, and more than one request would be counted.
  vi.useFakeTimers({ toFake: ['Date'], now: now + 3 * 60 * 60_000 })
  await useResultWrites().keepDelivered({ op: write, serverId: 'stored' }, true)
  vi.useRealTimers()
  const { result } = await openScreen(() => useDayResults(trainerScope, 'program', 'day').data)
  await expect.poll(() => result.value).toEqual([stored])
  await new Promise((resolve) => setTimeout(resolve, 500)) // a quarter of a second is the first pause
  expect(asked).toHaveLength(1)
})

test('what waits on the device is there from the first moment of a page', async () => {
  const { auth } = await signInAsTrainer(() => undefined)
  const writes = useResultWrites()
  await enqueueOutboxOp({
    ...write,
    identityId: 'marina',
    authorizationScopeId: auth.durableAuthorizationScopeId ?? '',
    dedupeKey: 'write',
  })
  await expect.poll(() => writes.all).toHaveLength(1)
  // Reads `.value` during setup, so `result` is a snapshot of the first moment and not a ref that
  // could fill in later.
  const { result } = await openScreen(
    () => useDayResults(trainerScope, 'program', 'day').data.value,
  )
  expect(result).toMatchObject([{ ...squat, queued: { state: 'waiting' } }])
})
