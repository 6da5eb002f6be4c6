/*
 * The tests run the draft composable in several effect scopes of one page, each taking the part of
 * a browser tab, with localStorage as the state they share. What a scope enters stays with it
 * until a flush or its timer writes it; `tellTabs` then makes the open scopes read storage again,
 * and a newly opened scope shows what was really stored. Each test signs in first, because the
 * draft's key is built from the signed-in person's scope as well as from the place. Scopes are
 * stopped after each test, so that their listeners don't react to the next one.
 */
import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import { effectScope, ref, type EffectScope } from 'vue'

import type { AuthStore } from '@/identity/authStore'
import { signInAsTrainer } from '@/testing/fakeSession'

import type { EnteredExercise } from './content'
import { useWorkoutDraft } from './useWorkoutDraft'

/**
 * Numbers the sets from 1: `setsOf(8, 7)` gives set 1 with 8 repetitions and set 2 with 7.
 */
const setsOf = (...reps: number[]) =>
  reps.map((reps, index) => ({ setNumber: index + 1, reps })) as EnteredExercise['sets']
const goblet = {
  allowedSubstitutionId: 'goblet',
  substitutionReason: 'Занята стойка',
  performedExercise: { exerciseId: 'goblet', exerciseName: 'Присед с гирей' },
} as EnteredExercise['substitution']
const video = { storageKey: 'video/a.mp4', contentType: 'video/mp4', fileSize: 9 }

let auth: AuthStore
const tabs: EffectScope[] = []

/**
 * `getDate` is called again whenever the draft's key is computed, so a test that passes a getter
 * over a ref can move an open draft to another day. The scope owns the watchers and listeners made
 * inside `run`.
 */
function openTab(getDate = () => '2030-05-01') {
  const tab = effectScope()
  tabs.push(tab)
  const place = { mode: 'client', programId: 'program', dayId: 'day' } as const
  const draft = tab.run(() => useWorkoutDraft(() => ({ ...place, date: getDate() })))
  if (!draft) throw new Error('The draft was not opened')
  return draft
}

/** Dispatches the `storage` event that a browser sends to other tabs. */
const tellTabs = (): void => {
  // The events reach the scope that wrote the value too, since all of them listen on one window. A
  // draft must therefore cope with hearing of its own changes.
  for (const key of Object.keys(localStorage)) {
    const newValue = localStorage.getItem(key)
    window.dispatchEvent(new StorageEvent('storage', { key, newValue }))
  }
}

beforeEach(async () => {
  const session = await signInAsTrainer(() => undefined)
  auth = session.auth
})
afterEach(() => {
  // `splice(0)` empties the list while handing over its scopes, so none is stopped twice.
  for (const tab of tabs.splice(0)) tab.stop()
  auth.$dispose()
  vi.useRealTimers()
})

test('all that was entered comes back, also when the tab ends without a word', () => {
  // Only the timeouts are faked; `Date` keeps running, so time stamps stay real.
  vi.useFakeTimers({ toFake: ['setTimeout', 'clearTimeout'] })
  const draft = openTab()
  expect(draft.wasRestored.value).toBe(false)
  draft.enter('squat', { sets: setsOf(8), videos: [video], substitution: goblet })
  draft.enter('bench', { note: 'Тяжело' })
  draft.enter('lunge', { setAside: { goblet: setsOf(12) } }) // the planned exercise was chosen again
  draft.decide({ exerciseOrder: ['bench', 'squat'], deferredEntryIds: ['squat'] })
  vi.advanceTimersByTime(400)
  draft.enter('squat', { sets: setsOf(8, 7) })
  // No flush is called: the first entry is now 500 ms old and the last one 100 ms, and both must
  // be in storage.
  vi.advanceTimersByTime(100) // continued typing must not postpone saving

  const next = openTab()
  expect(next.wasRestored.value).toBe(true)
  // The second `enter` named only `sets`, so the videos and the substitution of the first one must
  // survive beside the new sets.
  expect(next.entered('squat')).toEqual({
    sets: setsOf(8, 7),
    setAside: {},
    videos: [video],
    note: '',
    substitution: goblet,
  })
  expect(next.entered('bench').note).toBe('Тяжело')
  expect(next.entered('lunge').setAside).toEqual({ goblet: setsOf(12) })
  expect(next.plan.value).toMatchObject({
    exerciseOrder: ['bench', 'squat'],
    deferredEntryIds: ['squat'],
  })
  // Must drop both the stored draft and the parts held in memory.
  next.clear()
  expect(openTab().wasRestored.value).toBe(false)
})

test('tabs write only what was changed in them, and show what the others enter', () => {
  const [first, second] = [openTab(), openTab()]
  first.enter('squat', { sets: setsOf(8) })
  // Left unflushed, so that the second tab has a pending change of its own when it hears of the
  // squat.
  second.enter('bench', { sets: setsOf(5) })
  first.flush()
  tellTabs()
  expect(second.entered('squat').sets).toEqual(setsOf(8))
  // One change counts once, however many storage events announce it; each increase recreates the
  // exercise's card.
  expect(second.countChangesElsewhere('squat')).toBe(1)
  expect(second.entered('bench').sets).toEqual(setsOf(5))

  second.enter('squat', { sets: setsOf(8, 8) })
  // `remove` flushes by itself, so storage has lost the squat before the second tab writes. The
  // pending correction there must win over the removal.
  first.remove('squat') // recorded in the first tab while the second one corrects it
  tellTabs()
  second.flush()
  const later = openTab()
  expect(later.entered('bench').sets).toEqual(setsOf(5))
  expect(later.entered('squat').sets).toEqual(setsOf(8, 8))
})

test('sets of one exercise that are typed in two tabs within a second are all kept', () => {
  const [first, second] = [openTab(), openTab()]
  // Prefilled sets that nobody has changed yet; typing into one clears its `standsReady`.
  const ready = setsOf(10, 10, 10).map((set) => ({ ...set, standsReady: true }))
  const type = (tab: typeof first, index: number, reps: number) => {
    const { sets } = tab.entered('squat')
    const shown = sets.length > 0 ? sets : ready
    tab.enter('squat', {
      sets: shown.map((set, other) =>
        other === index ? { ...set, reps, standsReady: undefined } : set,
      ),
    })
  }
  type(first, 0, 8)
  // The first tab now holds 8, 10, 10 and the second 10, 7, 10. Writing either list whole would
  // lose a typed value; merged set by set they give 8, 7, 10.
  type(second, 1, 7) // before the second tab got the first one's change
  // The first tab writes, the second merges that with its own change and writes, and the first
  // then takes over the result.
  for (const tab of [first, second, first]) {
    tab.flush()
    tellTabs()
  }
  type(first, 2, 6)
  // A note and a set of the same exercise are changed at once, so the merge must also work field
  // by field.
  second.enter('squat', { note: 'Тяжело' })
  for (const tab of [second, first, second]) {
    tab.flush()
    tellTabs()
  }
  for (const tab of [first, second, openTab()]) {
    expect(tab.entered('squat')).toMatchObject({ sets: setsOf(8, 7, 6), note: 'Тяжело' })
  }
})

test('sets typed while another tab chooses a replacement wait for their exercise', () => {
  const [first, second] = [openTab(), openTab()]
  first.enter('squat', { substitution: goblet })
  second.enter('squat', { sets: setsOf(8) })
  for (const tab of [first, second, first]) {
    tab.flush()
    tellTabs()
  }
  // The 8 repetitions were done with the planned exercise. They must neither count as goblet sets
  // nor vanish, so they are set aside.
  expect(openTab().entered('squat')).toMatchObject({
    sets: [],
    setAside: { '': setsOf(8) },
    substitution: goblet,
  })
})

test('what a tab has just written outlives one that had not heard of it', () => {
  const draft = openTab()
  draft.enter('squat', { sets: setsOf(8) })
  draft.flush()
  // A copy of storage that knows the squat but not the bench.
  const before = Object.entries(localStorage)
  draft.enter('bench', { sets: setsOf(5) })
  draft.flush()
  // Stands for a tab that writes its older copy over the newer draft.
  for (const [key, value] of before) localStorage.setItem(key, value)
  tellTabs()
  expect(draft.entered('bench').sets).toEqual(setsOf(5))
  // Nothing was entered since the last flush, yet the bench must be written again, because storage
  // no longer has it.
  draft.flush()
  expect(openTab().entered('bench').sets).toEqual(setsOf(5))
})

test('each date and each person has a draft of their own', () => {
  const date = ref('2030-05-01')
  const draft = openTab(() => date.value)
  draft.enter('squat', { sets: setsOf(8) })
  // The key changes without a flush, and the 8 repetitions must still be there on the way back.
  date.value = '2030-05-02'
  expect(draft.entered('squat').sets).toEqual([])
  date.value = '2030-05-01'
  expect(draft.entered('squat').sets).toEqual(setsOf(8))

  draft.enter('squat', { sets: setsOf(9) })
  auth.handleAuthorizationScopeMismatch()
  expect(draft.entered('squat').sets).toEqual([])
  // Entered while the person's scope doesn't hold: the 1 must not replace the 9 that is found
  // again after the identity is applied.
  draft.enter('squat', { sets: setsOf(1) })
  auth.applyAuthoritativeIdentityProfile('marina', {
    userType: 'Trainer',
    businessUserId: 'trainer',
    trainerId: 'trainer',
    clientId: null,
    tenantId: 'trainer',
    permissions: [],
  })
  expect(draft.entered('squat').sets).toEqual(setsOf(9))
})

test('a full device is told of, and tried again', () => {
  const draft = openTab()
  // Spied on the prototype, where localStorage gets its `setItem` from.
  const write = vi.spyOn(Storage.prototype, 'setItem').mockImplementation(() => {
    throw new DOMException('', 'QuotaExceededError')
  })
  draft.enter('squat', { sets: setsOf(8) })
  expect(draft.flush()).toBe(false)
  expect(draft.isKept.value).toBe(false)
  write.mockRestore()
  // Succeeds without a new `enter`, so a failed flush has to keep its changes pending.
  expect(draft.flush()).toBe(true)
  expect(draft.isKept.value).toBe(true)
  expect(openTab().entered('squat').sets).toEqual(setsOf(8))
})

test('a draft of the version before is taken over', () => {
  const scope = encodeURIComponent(auth.durableAuthorizationScopeId ?? '')
  const key = `palvano:workout-draft:v3:${scope}:client:program:day:2030-05-01`
  // Taken from the clock, so that the draft is recent whenever the test runs.
  const savedAt = new Date().toISOString()
  const former = { version: 3, savedAt, sets: { squat: setsOf(8) }, attachments: {}, notes: {} }
  localStorage.setItem(key, JSON.stringify(former))
  const draft = openTab()
  expect(draft.entered('squat').sets).toEqual(setsOf(8))
  draft.enter('squat', { note: 'Тяжело' })
  draft.flush()
  // The former key goes with the first write; the next tab must find old and new values together
  // under the present one.
  expect(localStorage.getItem(key)).toBeNull()
  expect(openTab().entered('squat')).toMatchObject({ sets: setsOf(8), note: 'Тяжело' })
})
