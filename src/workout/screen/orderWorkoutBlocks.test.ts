/*
 * Checks how a saved order and putting off rearrange a day without splitting a superset.
 */
import { expect, test } from 'vitest'

import { moveWorkoutBlockToEnd, orderWorkoutBlocks } from './orderWorkoutBlocks'

const block = (groupId: string | null, ...ids: string[]) => ({
  groupId,
  entries: ids.map((id) => ({ id })),
})
const day = [block(null, 'a'), block('superset', 'b', 'c'), block(null, 'd', 'e')]

// One id moves its whole superset, so "c" brings "b" along. Of a repeated id the last place
// counts, and the unknown "x" is ignored.
test.each([
  [undefined, 'a bc d e'],
  [['c', 'a'], 'bc a d e'],
  [['d', 'a', 'd'], 'a d bc e'],
  [['e', 'd', 'a', 'c', 'x', 'b'], 'e d a bc'],
])('left in the order %j, the day stands as "%s"', (savedOrder, expected) => {
  const ordered = orderWorkoutBlocks(day, savedOrder)
  expect(ordered.map(({ entries }) => entries.map(({ id }) => id).join('')).join(' ')).toBe(
    expected,
  )
})

// Putting off "e", already last, changes nothing.
test.each([
  ['c', ['b', 'c'], 'adebc'],
  ['e', ['e'], 'abcde'],
])('put off with %s, %j go to the end', (entryId, movedEntryIds, order) => {
  const moved = moveWorkoutBlockToEnd(orderWorkoutBlocks(day), entryId)
  expect(moved).toEqual({ movedEntryIds, entryOrder: [...order] })
})
