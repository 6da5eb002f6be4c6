import { expect, test } from 'vitest'

import { mergeChanges } from './mergeChanges'

const began = { text: '', link: 'a', film: null as string | null, ids: [1, 2] }

test.each([
  ['nothing', {}, { text: 'new', film: 'film' }, { text: 'new', film: 'film' }],
  ['another field', { text: 'mine' }, { ids: [3] }, { text: 'mine', ids: [3] }],
  ['the same field', { text: 'mine' }, { text: 'theirs' }, { text: 'mine' }],
  ['an emptied list', { ids: [] }, { ids: [1, 2, 3] }, { ids: [] }],
  ['one of two that belong together', { link: 'b' }, { film: 'film' }, { link: 'b' }],
])('here %s was changed', (_, here, there, merged) => {
  const stored = { ...began, ...there }
  expect(
    mergeChanges({ ...began, ...here }, { began, stored, together: [['link', 'film']] }),
  ).toEqual({ ...began, ...merged })
})
