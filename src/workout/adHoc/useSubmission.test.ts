/*
 * Runs the submission of a library pick against a fake service kept in module variables, which
 * decides for each request whether it is lost, refused or carried out. A test sets up the fates
 * and outages, opens one or two tabs, submits, and compares the finding with the requests
 * received, the stored results and the operation left on the device. Setup must come before the
 * submission, since the fake reads these variables as requests arrive. They are replaced before
 * each test, so rows of a table change them through functions that run inside the test.
 */
import { afterEach, beforeEach, expect, test, vi } from 'vitest'

import type { NewWorkoutResult, SubstitutionSelection } from '@/domain/workout'
import type { AuthStore } from '@/identity/authStore'
import { openScreen } from '@/testing/fakeService'
import { signInAsTrainer } from '@/testing/fakeSession'

import { useWorkoutDraft } from '../drafts/useWorkoutDraft'
import type { Finding } from './findings'
import type { AdHocSubstitutionRequest } from './request'
import { useStoredResults } from './useStoredResults'
import { useSubmission } from './useSubmission'

const DATE = '2030-05-01'
const pick = {
  adHocSystemExerciseId: 'plank',
  substitutionReason: 'Занято',
} as SubstitutionSelection
const squat: NewWorkoutResult = {
  programId: 'program',
  trainingDayId: 'day',
  exerciseEntryId: 'squat',
  recordedDate: DATE,
  deloadReasonId: null,
}
const toResult = (exerciseId: string) => ({
  id: `result of ${exerciseId}`,
  exerciseEntryId: 'squat',
  recordedDate: DATE,
  substitutionOrigin: 'ClientAdHoc',
  performedExerciseSource: 'System',
  performedExercise: { exerciseId },
})

/**
 * 'lost before' fails without doing the work, 'lost after' does it and then fails, and a number is
 * answered as that HTTP status without any work.
 */
type Fate = 'lost before' | 'lost after' | number

/** The fake service: its stored results, the requests received and the answers to the next ones. */
let results: ReturnType<typeof toResult>[]
/**
 * The state of each carried-out operation by its id; lost and refused requests leave no entry.
 */
let operations: Map<string, string>
let received: AdHocSubstitutionRequest[]
/**
 * One fate is used up per submission, in order; when none is left, the submission gets its normal
 * answer.
 */
let fates: Fate[]
/**
 * The two outages are separate from the fates: submissions still arrive while the day's results or
 * the operation states can't be read.
 */
let isListDown: boolean
let isStatusDown: boolean
let auth: AuthStore

const fail = (): never => {
  throw new TypeError('Failed to fetch')
}

/**
 * Every request is noted first, even one that is then lost, so `received` counts what was sent,
 * not what was carried out.
 */
function takeSubmission(request: AdHocSubstitutionRequest): Response {
  received.push(request)
  const fate = fates.shift()
  if (fate === 'lost before') return fail()
  if (typeof fate === 'number') return new Response(null, { status: fate })
  // A known operation id skips the work and gets the same answer again. A new id meets 409 as soon
  // as any result is stored, so a resend under a new id would show up as a conflict.
  if (!operations.has(request.operationId)) {
    if (results.length > 0) return new Response(null, { status: 409 })
    results.push(toResult(request.exerciseId))
    operations.set(request.operationId, 'Applied')
  }
  return fate === 'lost after' ? fail() : Response.json(results[0]?.id)
}

/**
 * An operation without a state gives undefined, just like a path that isn't handled here.
 */
function answer(path: string, body: unknown): Response | undefined {
  if (path.includes('ad-hoc-substitution')) return takeSubmission(body as AdHocSubstitutionRequest)
  if (path.includes('day-results')) return isListDown ? fail() : Response.json(results)
  if (!path.includes('operations/')) return undefined
  if (isStatusDown) return fail()
  const state = operations.get(path.split('/').at(-1) ?? '')
  return state ? Response.json({ state, workoutResultId: results[0]?.id }) : undefined
}

/**
 * Each call builds its own draft and submission for the same program, day and date. `found`
 * gathers only what the background query reports about earlier submissions; the finding of a
 * direct submission is its return value.
 */
async function openTab() {
  const found: Finding[] = []
  const { result } = await openScreen(() => {
    const draft = useWorkoutDraft(() => ({
      mode: 'client',
      programId: 'program',
      dayId: 'day',
      date: DATE,
    }))
    const stored = useStoredResults({ program: { id: 'program' }, day: { id: 'day' } })
    const letGo = async (entryId: string) => draft.remove(entryId)
    const onFound = (finding: Finding) => void found.push(finding)
    return { draft, submit: useSubmission(draft, { stored, letGo }, onFound) }
  })
  const { draft, submit } = result
  draft.enter('squat', { substitution: pick, note: 'Тяжело' })
  return {
    found,
    draft,
    submit: (changes: Partial<NewWorkoutResult> = {}) => submit({ ...squat, ...changes }, pick),
    readState: () => draft.operations.open.value.squat?.state,
  }
}

beforeEach(async () => {
  results = []
  operations = new Map()
  received = []
  fates = []
  isListDown = false
  isStatusDown = false
  auth = (await signInAsTrainer(answer)).auth
})
afterEach(() => {
  auth.$dispose()
  vi.restoreAllMocks()
})

test.each<[string, () => void, Finding]>([
  ['that is answered', () => undefined, 'applied'],
  ['whose answer is lost after the work', () => fates.push('lost after'), 'applied'],
  ['that meets another result', () => results.push(toResult('lunge')), 'conflict'],
  [
    'whose result was removed before its answer was missed',
    () => {
      fates.push('lost before')
      // Only `get` is replaced, so the status request reports a deleted operation although the
      // submission was lost and nothing was ever stored.
      vi.spyOn(operations, 'get').mockReturnValue('Deleted')
    },
    'removed',
  ],
])('a substitution %s leaves nothing open', async (_, prepare, finding) => {
  prepare()
  const { submit, readState, draft } = await openTab()
  expect(await submit()).toBe(finding)
  expect(received).toHaveLength(1)
  expect(readState()).toBeUndefined()
  expect(draft.entered('squat').substitution).toBeNull()
})

test.each<[string, () => void, Finding, Finding]>([
  [
    'the service can’t be asked for it',
    () => {
      // The work is done, but neither the answer nor the status request tells the tab so; the
      // operation has to stay open.
      fates.push('lost after')
      isStatusDown = true
    },
    'unclear',
    'applied',
  ],
  ['its result can’t be read', () => (isListDown = true), 'notLoaded', 'applied'],
  [
    'it can’t be seen what it met',
    () => {
      // The other result causes a 409, and the failing list then hides which result it was.
      results.push(toResult('lunge'))
      isListDown = true
    },
    'conflictUnclear',
    'recordedElsewhere',
  ],
])('as long as %s, a substitution is neither failed nor sent again', async (...row) => {
  const [, prepare, first, later] = row
  prepare()
  const tab = await openTab()
  expect(await tab.submit()).toBe(first)
  expect(tab.readState()).toBe('unknown')
  // The background query takes the same lock as a submission. If it holds the lock at this moment
  // the result is 'beingSent', otherwise the open operation gives 'earlierOpen'.
  expect(['earlierOpen', 'beingSent']).toContain(await tab.submit())
  isListDown = false
  isStatusDown = false
  // Nothing is submitted here: the finding comes from a later refetch of the background query,
  // hence the long timeout.
  await expect.poll(() => tab.found.at(-1), { timeout: 8000 }).toBe(later)
  expect(received).toHaveLength(1)
  expect(results).toHaveLength(1)
  expect(tab.readState()).toBeUndefined()
})

test('what never arrived goes again as the same operation, unless it was changed', async () => {
  fates.push('lost before', 'lost before')
  const { submit, readState } = await openTab()
  expect(await submit()).toBe('absent')
  expect(readState()).toBe('ready')
  expect(await submit()).toBe('absent')
  // The whole request is equal, including its id and capture time, because the unchanged content
  // has the same fingerprint and the stored request is reused.
  expect(received[1]).toEqual(received[0])
  // The changed note alters the fingerprint, so a new id is made; both fates are used up, and this
  // third request is carried out.
  expect(await submit({ note: 'Легко' })).toBe('applied')
  expect(received[2]?.operationId).not.toBe(received[0]?.operationId)
  expect(readState()).toBeUndefined()
})

test('what a page leaves behind in the middle, the next one clears up', async () => {
  fates.push('lost after')
  isStatusDown = true
  const { submit, draft } = await openTab()
  await submit()
  const left = draft.operations.open.value.squat
  if (!left) throw new Error('Nothing was left')
  // Puts the operation into the state of a page closed while sending. Any state but 'ready' counts
  // as open, so the next page asks for the outcome instead of sending again.
  draft.operations.keep({ ...left, state: 'submitting' })
  isStatusDown = false
  const next = await openTab()
  await expect.poll(next.readState).toBeUndefined()
  expect(received).toHaveLength(1)
  // a late answer must not restore the finished operation
  expect(draft.operations.keep({ ...left, state: 'unknown' })).toBe(false)
})

test('two tabs don’t send the same', async () => {
  const [first, second] = [await openTab(), await openTab()]
  // Either tab may get the lock, so the findings are sorted before they are compared.
  expect((await Promise.all([first.submit(), second.submit()])).sort()).toEqual([
    'applied',
    'beingSent',
  ])
  expect(received).toHaveLength(1)
})

test('nothing leaves a device that can’t keep it', async () => {
  const { submit, readState } = await openTab()
  // Storage starts failing only after the tab has opened and the pick was entered. The request
  // must be stored before it is sent, so nothing may reach the service.
  vi.spyOn(Storage.prototype, 'setItem').mockImplementation(() => {
    throw new DOMException('', 'QuotaExceededError')
  })
  expect(await submit()).toBe('notKept')
  expect(received).toEqual([])
  expect(readState()).toBeUndefined()
})

test('what the service wants none of is given up', async () => {
  fates.push(400)
  const { submit, readState, draft } = await openTab()
  // A refusal is neither retried nor looked up: the operation is retired and the error passed on,
  // while the pick stays in the draft.
  await expect(submit()).rejects.toMatchObject({ status: 400 })
  expect(readState()).toBeUndefined()
  expect(draft.entered('squat').substitution).toEqual(pick)
})
