/*
 * Checks the ordering helpers against one small list of days whose orders contain a tie. The
 * results are flattened to short strings, so a single comparison covers both the sequence and the
 * new numbers.
 */
import { describe, expect, test } from 'vitest'

import { moveTrainingDay, nextSelectedDayAfterRemoval, reorderByIds } from './order'

/**
 * Sorted, these stand as a, b, c. The tie at order 2 is listed with c first, so a sort that
 * ignored ids would leave c before b and fail the moves below.
 */
const days = [
  { id: 'c', order: 2 },
  { id: 'a', order: 1 },
  { id: 'b', order: 2 },
]

/**
 * A null result passes through unchanged, so refusals can be compared directly.
 */
const inOrder = (items: { id: string; order: number }[] | null) =>
  items && items.map(({ id, order }) => `${id}${order}`).join(' ')

test.each([
  ['every id', ['b', 'c', 'a'], 'b1 c2 a3'],
  ['a missing id', ['b', 'c'], null],
  ['an unknown id', ['b', 'c', 'x'], null],
  ['a repeated id', ['b', 'c', 'c'], null],
  ['one id too many', ['b', 'c', 'a', 'a'], null],
])('reordering by %s', (_, ids, expected) => {
  expect(inOrder(reorderByIds(days, ids))).toBe(expected)
})

describe('days of equal order stand by id', () => {
  test.each([
    ['a', 'up', null],
    ['a', 'down', 'b1 a2 c3'],
    ['c', 'up', 'a1 c2 b3'],
    ['c', 'down', null],
    ['x', 'down', null],
  ] as const)('moving %s %s', (id, direction, expected) => {
    expect(inOrder(moveTrainingDay(days, id, direction))).toBe(expected)
  })

  test.each([
    ['a', 'b'],
    ['c', 'b'],
    ['x', null],
  ])('after %s is removed, %s takes over', (removed, selected) => {
    expect(nextSelectedDayAfterRemoval(days, removed)).toBe(selected)
  })
})

test('nothing takes over from the only day', () => {
  expect(nextSelectedDayAfterRemoval([{ id: 'a', order: 1 }], 'a')).toBeNull()
})
