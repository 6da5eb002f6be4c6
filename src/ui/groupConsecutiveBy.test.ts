/*
 * Checks that groupConsecutiveBy starts a new run wherever the key changes.
 */
import { expect, test } from 'vitest'

import { groupConsecutiveBy } from './groupConsecutiveBy'

test('keeps runs of one key together and never joins them across others', () => {
  // undefined and null are different keys and form two runs, although both get the groupId null.
  const keys = ['A', 'A', undefined, null, 'B', 'B', 'A']
  const runs = groupConsecutiveBy(keys, (key) => key)
  expect(runs.map(({ groupId, entries }) => [groupId, entries.length])).toEqual([
    ['A', 2],
    [null, 1],
    [null, 1],
    ['B', 2],
    ['A', 1],
  ])
  expect(groupConsecutiveBy([], () => 'A')).toEqual([])
})
