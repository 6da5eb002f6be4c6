/*
 * Checks joining, leaving and dissolving supersets on lists in a short notation: `exercisesOf`
 * reads it and `written` turns the result back into it.
 */
import { expect, test } from 'vitest'

import { arrange, dissolveSuperset, joinSuperset, leaveSuperset } from './supersets'

/** "A B1 C1" are three exercises, the last two a superset. */
const exercisesOf = (text: string) =>
  text.split(' ').map(([id = '', group], index) => ({
    id,
    order: index + 1,
    exerciseGroupId: group ?? null,
  }))

/**
 * Also asserts that `order` runs from 1 without gaps, so every case that is written out checks the
 * numbering too.
 */
function written(exercises: ReturnType<typeof exercisesOf>): string {
  expect(exercises.map((exercise) => exercise.order)).toEqual(
    exercises.map((_, index) => index + 1),
  )
  return exercises.map(({ id, exerciseGroupId }) => `${id}${exerciseGroupId ?? ''}`).join(' ')
}

// Members gather at the place of the first one and keep their list order, whatever the order of
// the ids. Naming A alone brings B along, as they share a superset.
test.each([
  ['neighbours', 'A B C', ['A', 'B'], 'A9 B9 C'],
  ['exercises apart, which move together', 'A B C', ['A', 'C'], 'A9 C9 B'],
  ['an exercise with a whole superset', 'A1 B1 C D', ['D', 'A'], 'A9 B9 D9 C'],
  ['two supersets', 'A1 B1 C D2 E2', ['A', 'B', 'D', 'E'], 'A9 B9 D9 E9 C'],
  ['one exercise, which is no superset', 'A B', ['A'], 'A B'],
])('joins %s', (_, before, ids, after) => {
  expect(written(joinSuperset(exercisesOf(before), ids, '9'))).toBe(after)
})

test.each([
  ['the middle one goes behind the others', 'A1 B1 C1', 'B', 'A1 C1 B'],
  ['the last two part', 'A1 B1 C', 'A', 'A B C'],
])('leaving a superset: %s', (_, before, id, after) => {
  expect(written(leaveSuperset(exercisesOf(before), id))).toBe(after)
})

test('dissolving touches one superset alone', () => {
  expect(written(dissolveSuperset(exercisesOf('A1 B1 C2 D2'), '1'))).toBe('A B C2 D2')
})

// The filter leaves orders 2 and 3 and a lone member of group 1; `arrange` has to repair both.
test('removing an exercise closes the gap and ends a superset of one', () => {
  const remaining = exercisesOf('A1 B1 C').filter(({ id }) => id !== 'A')
  expect(written(arrange(remaining))).toBe('B C')
})
