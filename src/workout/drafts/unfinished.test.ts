/*
 * Checks which stored drafts are offered to a client again, which date a workout under way keeps,
 * and how declining one lasts. Drafts go straight into `localStorage` with a chosen age, then are
 * read back through the storage module and judged by the functions under test. The calendar day is
 * passed in and fixed, while ages count back from the real clock, so a draft's date and its age
 * vary independently.
 */
import { beforeEach, expect, test } from 'vitest'

import { retireOperations, writeOperation, type AdHocSubstitutionOperation } from './operations'
import { emptyDraft, listDrafts, readDraft, writeDraft } from './storage'
import { declineForGood, findBegunDate, findUnfinishedWorkout } from './unfinished'

const TODAY = '2026-04-16'
const day = { timeZone: 'Europe/Moscow', today: TODAY, evening: null }
/**
 * With `evening` set, a draft of that date counts as under way whatever its age; with null,
 * yesterday's draft must have been saved within 3 hours.
 */
const night = { ...day, evening: '2026-04-15' }
const HOUR = 3_600_000

/**
 * Bypasses `writeDraft`, which would also announce a change. `content` is spread last so that a
 * case can override `version`; fields left out are filled in by `parseDraft`.
 */
function saveDraft(rest: string, content: object, hoursAgo = 0, scope = 'scope'): void {
  const savedAt = new Date(Date.now() - hoursAgo * HOUR).toISOString()
  const draft = { version: 4, savedAt, sets: {}, notes: {}, ...content }
  localStorage.setItem(
    `palvano:workout-draft:v4:${encodeURIComponent(scope)}:${rest}`,
    JSON.stringify(draft),
  )
}

/**
 * Without `standsReady`, the 8 reps count as typed, so `hasWork` holds at any age. With it and no
 * `typed`, the set is mere content, which is offered for 24 hours at most unless the workout is
 * under way.
 */
const toSets = (set: object) => ({ sets: { press: [{ setNumber: 1, reps: 8, ...set }] } })
const SETS = toSets({})

beforeEach(() => localStorage.clear())

test.each([
  ['sets of today', `client:p:d:${TODAY}`, SETS, 30, true],
  ['sets of yesterday, saved last night', 'client:p:d:2026-04-15', SETS, 10, true],
  ['sets of three weeks ago', 'client:p:d:2026-03-26', SETS, 500, true],
  [
    'only sets that stood ready',
    'client:p:d:2026-03-26',
    toSets({ standsReady: true }),
    500,
    false,
  ],
  ['a note of three weeks ago', 'client:p:d:2026-03-26', { notes: { press: 'Тяжело' } }, 500, true],
  [
    'a film of three weeks ago',
    'client:p:d:2026-03-26',
    { waitingVideos: { press: true } },
    500,
    true,
  ],
  [
    'a postponed exercise of three days ago',
    'client:p:d:2026-04-13',
    { deferredEntryIds: ['press'] },
    70,
    true,
  ],
  ['nothing entered', `client:p:d:${TODAY}`, {}, 0, false],
  ['only recorded exercises, today', `client:p:d:${TODAY}`, { hasBegun: true }, 9, true],
  ['only recorded exercises, last evening', 'client:p:d:2026-04-15', { hasBegun: true }, 9, false],
  ['an earlier version', `client:p:d:${TODAY}`, { ...SETS, version: 2 }, 0, false],
  ['a trainer’s draft', `trainer:p:d:${TODAY}`, SETS, 0, false],
])('%s', (_, key, content, hoursAgo, isOffered) => {
  saveDraft(key, content, hoursAgo)
  expect(findUnfinishedWorkout('scope', day) !== null).toBe(isOffered)
})

test('a substitution whose outcome is open is not left alone, even without a draft', () => {
  const date = '2026-03-30'
  // Must match what `toDraftKey` builds, since the operation's own key takes its scope from the
  // fourth part of this one.
  const draftKey = `palvano:workout-draft:v4:scope:client:p:d:${date}`
  const submittedAt = new Date(Date.now() - 200 * HOUR).toISOString()
  const operation = { operationId: 'o', exerciseEntryId: 'press', state: 'unknown', submittedAt }
  writeOperation(draftKey, operation as AdHocSubstitutionOperation)
  const found = findUnfinishedWorkout('scope', day)
  expect(found).toMatchObject({ programId: 'p', dayId: 'd', date, needsDecision: true })
  retireOperations(draftKey)
  expect(findUnfinishedWorkout('scope', day)).toBeNull()
})

test('the workout left last is offered, and nobody else’s', () => {
  saveDraft(`client:p:upper:${TODAY}`, SETS, 3)
  saveDraft(`client:p:lower:${TODAY}`, SETS, 1)
  // The newest draft of all, so it would win if the scope were ignored.
  saveDraft(`client:p:cardio:${TODAY}`, SETS, 0, 'scope of somebody else')
  expect(findUnfinishedWorkout('scope', day)).toMatchObject({ programId: 'p', dayId: 'lower' })
})

test.each([
  ['left around midnight', day, '2026-04-15', 1, '2026-04-15'],
  ['left last evening', day, '2026-04-15', 9, undefined],
  ['left last evening, as long as it is night', night, '2026-04-15', 9, '2026-04-15'],
  ['of today', day, TODAY, 9, TODAY],
  ['of tomorrow, after a flight to the west', day, '2026-04-17', 1, '2026-04-17'],
])('a workout %s goes on with %j', (_, day, date, hoursAgo, found) => {
  saveDraft(`self:p:d:${date}`, { hasBegun: true }, hoursAgo)
  const find = (mode: 'self' | 'trainer') =>
    findBegunDate(listDrafts('scope'), { mode, dayId: 'd' }, day)
  expect([find('self'), find('trainer')]).toEqual([found, undefined])
})

test('an old workout that was declined gives way to an older one, until something is entered in it', () => {
  saveDraft('client:p:upper:2026-04-13', SETS, 70)
  saveDraft('client:p:lower:2026-04-10', SETS, 140)
  saveDraft(`client:p:cardio:${TODAY}`, SETS, 1)
  const keyOf = (dayId: string) => `palvano:workout-draft:v4:scope:client:p:${dayId}`
  // Saved an hour ago, so it can't be declined for good; the predicate below hides it instead.
  expect(declineForGood(`${keyOf('cardio')}:${TODAY}`)).toBe(false)
  const find = () => findUnfinishedWorkout('scope', day, ({ dayId }) => dayId === 'cardio')?.dayId
  expect(find()).toBe('upper')
  const upper = `${keyOf('upper')}:2026-04-13`
  expect(declineForGood(upper)).toBe(true)
  expect(find()).toBe('lower')
  // Saves the same content with a new `savedAt`. The stored `declinedAt` no longer equals it,
  // which ends the refusal.
  writeDraft(upper, readDraft(upper) ?? emptyDraft())
  expect(find()).toBe('upper')
})
