/*
 * Lays each case's state over a calm query and compares the text `tellState` returns. Plain values
 * stand in for refs, which works because `unref` passes them through.
 */
import { expect, test } from 'vitest'

import { tellState } from './rowState'

const calm = { isError: false, isFetching: false, isPaused: false }

test.each([
  ['a list', { data: ['пятница'] }, 'пятница'],
  ['an empty list', { data: [] }, 'Не назначено'],
  ['an empty list from long ago', { data: [], isFetching: true, isOutdated: true }, ''],
  ['one that could not be refreshed', { data: [], isError: true }, 'Не удалось загрузить'],
  ['an old list', { data: ['пятница'], isError: true }, 'пятница'],
])('%s', (_, state, text) => {
  // For `data: []` the callback joins nothing to '' and falls back to 'Не назначено', so '' in the
  // table means the callback was not asked.
  const query = { ...calm, ...state }
  expect(tellState<string[]>(query, (days) => days.join() || 'Не назначено')).toBe(text)
})
