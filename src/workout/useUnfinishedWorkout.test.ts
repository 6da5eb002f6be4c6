/*
 * Mounts the composable together with its banner in a browser page, with a fake session, a memory
 * router and drafts written before mounting. The variables isDeleted, older and enteredId steer
 * the answers of the fake service and the drafts that openApp writes, so a test sets them before
 * it calls openApp. They belong to the module, not to a test, and the clean-up after each test
 * does not reset them. The tests then navigate and watch both the banner's link and the stored
 * draft.
 */
import { VueQueryPlugin } from '@tanstack/vue-query'
import { afterEach, expect, test } from 'vitest'
import { render } from 'vitest-browser-vue'
import { page } from 'vitest/browser'
import { defineComponent, h } from 'vue'
import { createMemoryHistory, createRouter } from 'vue-router'

import { formatLocalDate } from '@/core/dates'
import { createAppQueryClient } from '@/core/queryClient'
import type { AuthStore } from '@/identity/authStore'
import { benchPress } from '@/programs/entry.fixture'
import { signInAsTrainer } from '@/testing/fakeSession'

import ContinueWorkoutBanner from './ContinueWorkoutBanner.vue'
import { emptyDraft, toDraftKey, writeDraft, type DraftPlace } from './drafts/storage'
import { useUnfinishedWorkout } from './useUnfinishedWorkout'

const date = formatLocalDate(new Date())
const place: DraftPlace = { mode: 'client', programId: 'program', dayId: 'upper', date }
const address = `/c/workout/program/upper?date=${date}`
const banner = page.getByRole('link', { name: 'Продолжить тренировку' })

/**
 * Stays mounted while the route changes, as a layout does, so one instance of the composable lives
 * through all navigation of a test.
 */
const Layout = defineComponent(() => {
  const { hasUnfinishedWorkout, programId, dayId, date, dismiss } = useUnfinishedWorkout()
  return () =>
    hasUnfinishedWorkout.value &&
    h(ContinueWorkoutBanner, {
      programId: programId.value,
      dayId: dayId.value,
      date: date.value,
      onDismiss: dismiss,
    })
})

let auth: AuthStore
let isDeleted = false
/**
 * Lets a test wait until results were asked for; without that, a draft that is still there would
 * prove nothing.
 */
let hasToldResults = false
/** Workouts left half recorded before the first one, the latest first. */
let older: Partial<DraftPlace>[] = []
/** The exercise with a note in the draft. */
let enteredId = 'a'
afterEach(() => {
  auth.$dispose()
  sessionStorage.clear()
})

/** A workout of two exercises with one in the draft; `recorded` are those stored on the service. */
async function openApp(...recorded: string[]) {
  const session = await signInAsTrainer((path) => {
    if (path.startsWith('my/program/')) {
      // Only paths ending in "/program" are gone, so the program "former" is still answered with
      // its days.
      if (isDeleted && path.endsWith('/program')) return new Response(null, { status: 404 })
      return Response.json({
        trainingDays: [{ id: 'upper', exercises: [{ id: 'a' }, { id: 'b' }] }],
      })
    }
    // Any other request gets the recorded results, whatever its path.
    const results = recorded.map((id) => ({ exerciseEntryId: id, recordedDate: date }))
    hasToldResults = true
    return Response.json(results)
  })
  auth = session.auth
  const key = toDraftKey(auth.durableAuthorizationScopeId ?? '', place)
  const exercises = { [enteredId]: { ...benchPress, id: enteredId } }
  writeDraft(key, { ...emptyDraft(), notes: { [enteredId]: 'Тяжело' }, exercises })
  for (const [index, other] of older.entries()) {
    // Index 0 is saved one minute ago and index 1 two minutes ago, which gives the order latest
    // first.
    const savedAt = new Date(Date.now() - (index + 1) * 60_000).toISOString()
    const olderKey = toDraftKey(auth.durableAuthorizationScopeId ?? '', { ...place, ...other })
    writeDraft(olderKey, { ...emptyDraft(), notes: { a: 'Легко' }, exercises }, savedAt)
  }
  const empty = { render: () => '' }
  const router = createRouter({
    history: createMemoryHistory(),
    routes: [
      { path: '/c/workout/:programId/:dayId', name: 'c-workout', component: empty },
      { path: '/', component: empty },
    ],
  })
  // The first navigation ends before mounting, because the composable looks for a draft at once
  // and reads the route.
  await router.push('/')
  const queryClient = createAppQueryClient()
  await render(Layout, {
    global: { plugins: [session.pinia, router, [VueQueryPlugin, { queryClient }]] },
  })
  return { router, readKept: () => localStorage.getItem(key) }
}

test('a workout left half recorded is a tap away, but not from itself', async () => {
  const { router, readKept } = await openApp('a')
  await expect.element(banner).toHaveAttribute('href', address)
  await router.push(address)
  await expect.element(banner).not.toBeInTheDocument()
  await router.push('/')
  await page.getByRole('button', { name: 'Скрыть предложение продолжить тренировку' }).click()
  await expect.element(banner).not.toBeInTheDocument()
  // Opening the workout and coming back makes the composable look again, so this shows that the
  // dismissal outlasts a new search. The draft itself is kept.
  await router.push(address)
  await router.push('/')
  expect(banner.query()).toBeNull()
  expect(readKept()).toContain('Тяжело')
})

// Results for "a" and "b" cover both exercises of the day and the one in the draft, so the draft
// has nothing left to record.
test('nothing is left of a workout that the service has as a whole', async () => {
  const { readKept } = await openApp('a', 'b')
  await expect.poll(readKept).toBeNull()
  await expect.element(banner).not.toBeInTheDocument()
})

// The service has "a" and "b", but the draft's note belongs to "removed", for which there is no
// result, so the draft must stay.
test('what was typed for an exercise that the trainer removed since is still to be recorded', async () => {
  enteredId = 'removed'
  hasToldResults = false
  const { router, readKept } = await openApp('a', 'b')
  await expect.poll(() => hasToldResults).toBe(true)
  // The changed query gives the route a new full path, which starts another search after the
  // results came.
  await router.push('/?later')
  await expect.element(banner).toBeVisible()
  expect(readKept()).toContain('Тяжело')
  enteredId = 'a'
})

// The newest draft and "lower" both belong to the deleted program and are passed over one after
// the other, until the draft of "former" is offered.
test('nobody is led to a program that is gone, whose workouts hide no older one', async () => {
  isDeleted = true
  older = [{ dayId: 'lower' }, { programId: 'former' }]
  await openApp()
  await expect.element(banner).toHaveAttribute('href', address.replace('/program/', '/former/'))
})
