import { beforeEach, expect, test } from 'vitest'

import { retireOperations, writeOperation, type AdHocSubstitutionOperation } from './operations'
import { findOvertakenDate, findUnfinishedWorkout } from './unfinished'

const TODAY = '2026-04-16'
const HOUR = 3_600_000

function saveDraft(rest: string, content: object, hoursAgo = 0, scope = 'scope'): void {
  const savedAt = new Date(Date.now() - hoursAgo * HOUR).toISOString()
  const draft = { version: 4, savedAt, sets: {}, notes: {}, ...content }
  localStorage.setItem(
    `palvano:workout-draft:v4:${encodeURIComponent(scope)}:${rest}`,
    JSON.stringify(draft),
  )
}

const SETS = { sets: { press: [{ setNumber: 1 }] } }

beforeEach(() => localStorage.clear())

test.each([
  ['sets of today', `client:p:d:${TODAY}`, SETS, 30, true],
  ['sets of yesterday, saved last night', 'client:p:d:2026-04-15', SETS, 10, true],
  ['sets of three days ago', 'client:p:d:2026-04-13', SETS, 70, false],
  [
    'a postponed exercise of three days ago',
    'client:p:d:2026-04-13',
    { deferredEntryIds: ['press'] },
    70,
    true,
  ],
  ['nothing entered', `client:p:d:${TODAY}`, {}, 0, false],
  ['an earlier version', `client:p:d:${TODAY}`, { ...SETS, version: 2 }, 0, false],
  ['a trainer’s draft', `trainer:p:d:${TODAY}`, SETS, 0, false],
])('%s', (_, key, content, hoursAgo, isOffered) => {
  saveDraft(key, content, hoursAgo)
  expect(findUnfinishedWorkout('scope', TODAY) !== null).toBe(isOffered)
})

test('a substitution whose outcome is open is not left alone, even without a draft', () => {
  const date = '2026-03-30'
  const draftKey = `palvano:workout-draft:v4:scope:client:p:d:${date}`
  const submittedAt = new Date(Date.now() - 200 * HOUR).toISOString()
  const operation = { operationId: 'o', exerciseEntryId: 'press', state: 'unknown', submittedAt }
  writeOperation(draftKey, operation as AdHocSubstitutionOperation)
  const found = findUnfinishedWorkout('scope', TODAY)
  expect(found).toMatchObject({ programId: 'p', dayId: 'd', date, needsDecision: true })
  retireOperations(draftKey)
  expect(findUnfinishedWorkout('scope', TODAY)).toBeNull()
})

test('the workout left last is offered, and nobody else’s', () => {
  saveDraft(`client:p:upper:${TODAY}`, SETS, 3)
  saveDraft(`client:p:lower:${TODAY}`, SETS, 1)
  saveDraft(`client:p:cardio:${TODAY}`, SETS, 0, 'scope of somebody else')
  expect(findUnfinishedWorkout('scope', TODAY)).toMatchObject({ programId: 'p', dayId: 'lower' })
})

test.each([
  ['their own, left around midnight', 'self:p:d:2026-04-15', 1, '2026-04-15'],
  ['their own, left last evening', 'self:p:d:2026-04-15', 9, undefined],
  ['their own, of today', `self:p:d:${TODAY}`, 0, undefined],
  ['a client’s', 'trainer:p:d:2026-04-15', 1, undefined],
])('the date that a trainer goes on with: %s', (_, key, hoursAgo, date) => {
  saveDraft(key, SETS, hoursAgo)
  expect(findOvertakenDate('scope', 'd', TODAY)).toBe(date)
})
