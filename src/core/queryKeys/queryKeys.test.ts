/*
 * Pins down the exact elements of the cache keys and which keys a shorter one reaches when it is
 * used to invalidate. The expected arrays matter beyond this code, because stored answers are
 * found by the hash of their key: a changed element makes the old ones unreachable.
 */
import { partialMatchKey } from '@tanstack/vue-query'
import { expect, test } from 'vitest'

import { queryKeys } from '.'

const { clientSubstitutionCandidates, food, my, progress, programs, workouts } = queryKeys

// An undefined element keeps its place. Hashing writes it as null, so a key that ends with it and
// the same key without it are two cache entries.
test.each([
  ['a name of several words', workouts.dayDates('p', 'd'), ['workouts', 'day-dates', 'p', 'd']],
  ['a nested group', food.diary.topUsed(5), ['food', 'diary', 'top-used', 5]],
  ['a whole group', food.self.all(), ['food', 'self']],
  ['an empty optional element', workouts.clientSummary('c', ''), workouts.clientSummary('c')],
  [
    'a missing date',
    workouts.daySummary('p', 'd'),
    ['workouts', 'day-summary', 'p', 'd', undefined],
  ],
  [
    'a default',
    food.trainer.weekAdherence('c', 'f'),
    ['food-diary', 'week-adherence', 'c', 'f', 7],
  ],
  ['a detail under a list', programs.assignedDetail('p'), ['programs', 'assigned', 'detail', 'p']],
  [
    'a mode',
    progress.cardioExercises('self'),
    ['progress', 'cardio', 'exercises', 'self', undefined],
  ],
])('%s', (_, key, expected) => {
  expect(key).toStrictEqual(expected)
})

// Elements are compared whole, not as text: `checkin` doesn't reach `checkins`, nor `food` the
// root `food-diary`.
test.each([
  [workouts.daySummaryPrefix('p', 'd'), workouts.daySummary('p', 'd', '2024-05-01'), true],
  [['my', 'checkin'], my.pendingCheckin(), true],
  [['my', 'checkin'], my.checkinHistory(), false],
  [food.trainer.all(), food.trainer.day('c', '2024-05-01'), true],
  [food.trainer.all(), food.trainer.summary('c'), false],
  [['food'], food.trainer.day('c', '2024-05-01'), false],
])('invalidating %j reaches %j: %s', (prefix, key, reached) => {
  expect(partialMatchKey(key, prefix)).toBe(reached)
})

test('searches for substitutes that mean the same share one key', () => {
  const find = (searchTerm: string, muscleGroupIds: number[]) =>
    clientSubstitutionCandidates.list('p', 'd', 'e', { searchTerm, muscleGroupIds, page: 1 })
  // The term loses its blanks, and [10, 2, 10] becomes [10, 2], then [2, 10]. Sorting as text
  // would put 10 first.
  expect(find(' жим ', [10, 2, 10])).toStrictEqual(find('жим', [2, 10]))
})

test('avatars are kept by who is shown, in whatever order', () => {
  const shown = ['b', 'a', 'c']
  expect(queryKeys.workoutLaunchAvatars.data(shown)).toEqual([
    'workout-launch-avatars',
    ['a', 'b', 'c'],
  ])
  // Sorting in place would have reordered the caller's list.
  expect(shown).toEqual(['b', 'a', 'c'])
})
